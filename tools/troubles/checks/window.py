"""The game plays in a real window. A press there hits what the player sees, keys write and steer, a stage waits while its
window is put away, and the X asks before something is lost."""
import os
import shutil
import subprocess
import sys

from driver import CHOOSE, VILLAGE, Game
from tamper import LEFT_OUT

if not all(map(shutil.which, ("Xvfb", "openbox", "xdotool"))):
    print("it needs a desktop: tools/setup xvfb openbox xdotool")
    sys.exit(LEFT_OUT)

reading, writing = os.pipe()
desktop = subprocess.Popen(["Xvfb", "-displayfd", str(writing), "-screen", "0", "400x700x24"], pass_fds=[writing])
display = ":" + os.read(reading, 9).decode().strip()
os.environ["DISPLAY"] = display
subprocess.Popen(["openbox", "--sm-disable", "--config-file", "/etc/xdg/openbox/rc.xml"])


def do(*words):
    """What the player does on the desktop. The game sees it as soon as it plays on."""
    return subprocess.run(["xdotool", *map(str, words)], check=True, capture_output=True, text=True).stdout


def click(x, y, times=1):
    """At this place of the game's picture, which is 720 wide and 1280 high."""
    size = dict(line.split("=") for line in do("getwindowgeometry", "--shell", window).split())
    width, height = int(size["WIDTH"]), int(size["HEIGHT"])
    scale = min(width / 720, height / 1280)
    place = round(width / 2 + (x - 360) * scale), round(height / 2 + (y - 640) * scale)
    do("mousemove", "--window", window, *place, "click", "--repeat", times, "--delay", 100, 1)


def close():
    do("windowactivate", "--sync", window, "key", "alt+F4")


game = Game(display=display)
game("patience 60", "wait 0.1")
window = do("search", "--sync", "--onlyvisible", "--name", "^Duskmere$").strip()
close()
game("ends")  # at the title nothing is lost

game("prefer FIGHT_BY_HAND 1", CHOOSE, "tap NewHero", "tap Knight", "panel Panel_PlayerBuildDetail", "wait 1")
window = do("search", "--sync", "--onlyvisible", "--name", "^Duskmere$").strip()
do("windowsize", "--sync", window, 300, 600)
game("wait 0.5")
click(310, 982)
game("wait 1.5")  # however busy the machine is, that is a few frames
do("key", "--repeat", 8, "BackSpace", "type", "Pip")
assert " Pip " in game.look("wait 0.5"), "a window of another size: who clicks on the field for his name cannot write it"
do("key", "Return")
game("wait 0.5", "back", "tap Panel_MessageBox/OK", "gone Panel_PlayerBuildDetail", VILLAGE[1], "tap Skip", *VILLAGE[2:])

do("keydown", "Right")
game("wait 0.5", "tap Button Inventory", "panel Panel_Inventory_WithEquipment", "wait 1")
do("keyup", "Right")
came_by = ["The Last Candle" in game.look(f"wait {seconds}") for seconds in (0.1, 4)]
assert came_by[0] == came_by[1], "an arrow is let go behind the bags, and the hero runs on"
game("back", "gone Panel_Inventory_WithEquipment")

game("tap Button Shop", "panel Panel_CashShop", "tap Tickets", "wait 1")
click(540, 789, times=2)  # where the question then has its OK
assert "Buy Helpful Sprite" in game.look("wait 1"), "a double click in the shop buys, and nobody has seen the question"
game("tap Panel_MessageBox/Cancel", "back", "gone Panel_CashShop")

# The name of the first room is there for a moment.
game("enter 9001", "run Game", "see The Guardroom")
do("windowminimize", "--sync", window)
assert "The Guardroom" in game.look("wait 6"), "a stage goes on behind a window that is put away, and its hero dies"
do("windowactivate", "--sync", window)
game("unsee The Guardroom")

for _ in range(2):
    close()
    game("see Leave before the end?", "tap Panel_MessageBox/Cancel", "unsee Leave before the end?")
close()
game("see Leave before the end?", "wait 1")
close()
game("ends")  # a second click on the X means it
game.end()
desktop.terminate()
