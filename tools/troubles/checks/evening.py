"""Two friends play an evening side by side. What one of them does, the other sees, at once and as it is."""
import hashlib
import os
import threading
import time
from itertools import takewhile

from driver import VILLAGE, Game
from wire import DAY, Server

ARRIVE = VILLAGE[1:]  # from the choice of a hero
LEAVE = ["home", "tap Btn_Setting", "tap Btn_Heroes", "tap OK", "panel Panel_PlayerSelect"]
ASK = ["tap Add", "type FriendName Ben", "tap Ask", "see Your request is on its way"]
ASKED = "see Ann would like to be your friend"
DECLINE = ["tap _btn_Cancel", "see Nobody is waiting for an answer"]
DOTS = ["tap _notice_player_setting", "tap _friend_highlight"]
GUILD_CHAT = ["home", "tap Btn_Chat", "tap Panel_GlobalChat/Guild"]
STAGE = ["home", "enter 6001", "run Game"]


class Friend(Game):
    """His game goes on while he does nothing: it hears of the other, and answers."""

    def __init__(self, name, server):
        self.turn, self.trouble = threading.Lock(), ""
        super().__init__(home=name, server=server)
        threading.Thread(target=self.go_on, daemon=True).start()

    def go_on(self):
        while self.process.poll() is None and not self.trouble:
            with self.turn:
                self.process.stdin.write("wait 0.1\necho done\n")
                self.process.stdin.flush()
                self.trouble = "".join(takewhile(lambda line: line != "done\n", self.process.stdout)).strip()
            time.sleep(0.05)

    def tries(self, *lines):
        with self.turn:
            assert self.process.poll() is None, "a player's game crashes while he does nothing"
            assert not self.trouble, f"a player does nothing, and his game has trouble: {self.trouble}"
            return super().tries(*lines)

    def sees(self, *lines):
        """Whether what each of these lines waits for comes."""
        return all(f"{line}: " not in self.tries(line) for line in lines)


def gone(words):
    """Sees that the open list of friends doesn't hold them any more. It is empty while it is loaded anew."""
    return [f"unsee {words}", "see Nell", f"unsee {words}"]


def guest(name):
    """Gives him a device, and the user as whom the server will know him."""
    folder, device = f"{name}/data/village-and-dungeon", hashlib.md5(name.encode()).hexdigest()
    os.makedirs(folder)
    with open(folder + "/device_id", "w") as file:
        file.write(device)
    token = hashlib.sha256(b"guest " + device.encode()).hexdigest()
    return hashlib.sha256(token.encode()).hexdigest()[:28]


# Neither has a guild. Ben knows nobody; Ann has a friend who hasn't been seen for three days: another hero of his.
server, players = Server(), {}
for name in ("Ann", "Ben"):
    player = players[name] = server.enter(guest(name))
    hero = player.hero()
    for friend in hero["friends"]:
        player.call("/friend/remove", friend_id=friend["friend_id"])
    for request in player.call("/friend/get_request")["result"]:
        player.call("/friend/reject", friend_id=request["friend_id"])
    player.call("/guild/leave", guild_id=hero["guild_info"]["guild"]["id"])
    player.call("/player/change_name", new_name=name)
nell = server.enter(player.device, "Maren2")
nell.call("/player/change_name", new_name="Nell")
nell.call("/friend/request", friend_name="Ann")
players["Ann"].call("/friend/accept", friend_id=nell.hero()["id"])
server.restart(3 * DAY)

# She asks for his friendship before he comes, while he is in a stage, and while he looks at his requests.
ann = Friend("Ann", server)
ann("patience 60", *VILLAGE, "do friends", "tap Requests", *ASK)
ben = Friend("Ben", server)
ben("patience 60", *VILLAGE, "tap Auto_Battle", "tap _toggle_AutoBattle", "back")  # so that no stage ends by itself
assert ann.sees("others 1") and ben.sees("others 1"), "two players in one street don't see each other"
assert ben.sees(*DOTS), "somebody has asked for a player's friendship while he was away: no red dot tells him"
assert ben.sees(ASKED), "a player without friends follows the red dots, and doesn't find who asks for his friendship"
ben(*DECLINE, *STAGE)
ann(*ASK)
ben("home")
assert ben.sees(*DOTS, ASKED), "somebody has asked for a player's friendship while he was in a stage: he doesn't find out"
ben(*DECLINE)
ann(*ASK)
assert ben.sees(ASKED), "a player looks at his requests as somebody asks for his friendship: the page says that nobody does"
ben("tap _btn_OK", "tap Mine")
assert ben.sees("see Wickhollow"), "a player has a new friend in the street: his list doesn't say that she is there"

# He goes, comes as her old friend, goes again, and is back.
ben(*LEAVE)
ann("tap Mine", "see Nell")
assert ann.sees(*gone("Wickhollow")), "a new friend has said yes and gone: the list says that he is still in the village"
ben("tap _btn_next", "see Nell", *ARRIVE)
assert ann.sees("see Wickhollow"), "a friend has come: the list doesn't say that she is in the village"
ben(*LEAVE)
assert ann.sees(*gone("Wickhollow")), "a friend has gone: the list says that she is still in the village"
ann("home", "do friends", "see Nell")
assert ann.sees(*gone("3d ago")), "a friend has just gone: the list says that she was last seen three days ago"
ben("tap _btn_previous", "see Ben", *ARRIVE)
assert ann.sees("see Wickhollow"), "a new friend is back: the list doesn't say that he is in the village"
ben(*STAGE)
assert ann.sees("see The Undercroft"), "a friend goes into a stage: the open list of friends doesn't say so"
ben("home")
assert ann.sees("see Wickhollow"), "a friend is back in the street: the open list of friends says that he is in a stage"

# She founds a guild, and takes him in.
ann("home", "use Bard", "tap _btn_guild_make", "type _input_guild_name Night Owls")
ann("type _input_guild_intro We are up anyway", "tap Found", "tap Take me there")
ben("use Bard", "tap _btn_guild_listall", "tap Search", "type _input_find owls", "tap Find", "unsee Second Supper")
ben("tap _btn_join", "tap _btn_Join", "tap _btnConfirm", "tap _btnOK")
ann("see Ben would like to join", "tap _btn_Member", "tap Lv60 Ben", "tap _btn_join_apply")
assert ben.sees("see Ann took in Ben"), "a guild takes in a player: he isn't told"
ann("tap _guild_member_list/Close", "tap _btn_Config")
ann("tap _btn_change_notice", "type _inputField Supper at eight", "tap Save")
assert ben.sees("see Supper at eight"), "a guild has a new notice: a member in the street goes on reading the old one"
ann("tap Rights", "tap _manage_guild/_dropdown", "tap Rank 10: Newcomer", "tap General")
assert ben.sees("see Manage"), "a member of a guild may manage it from now on: he gets no button for it"
ann(*GUILD_CHAT, "type _input_chat Is anybody hungry?")
ben(*GUILD_CHAT)
assert ben.sees("see Is anybody hungry?"), "a member of a guild doesn't read what is said there"

# She comes home while he is in a stage. By his second line, all that his game has to say of him has come, too.
ben(*STAGE)
ann("home", "travel 10000", "room 0")
for line in ("It is dark here", "Back soon"):
    ben("wait 4", "tap Btn_Chat", "tap Panel_GlobalChat/Global", f"type _input_chat {line}", "tap Panel_GlobalChat/Close")
    assert ann.sees(f"see {line}"), "a friend speaks from a stage: nobody in the street hears him"
assert ann.sees("wait 1", "others 0"), "a friend is in a stage: who comes home meanwhile sees him stand in the street"
ben(*GUILD_CHAT)
assert ben.sees("see Is anybody hungry?"), "a player comes back from a stage: what has been said in his guild is gone"

# The smith works on what he wears.
ben("home", "wear 11730", "use BlackSmith", "tap _go_btn_reinforce", "tap _equipBtn", "tap _inventory_slots/Item_11730")
ben("tap _btn_regist", "gone Panel_ItemInformation", "tap Proceed", "tap Begin", "see Reinforced!", "wait 1", "say Look!")
ann("see Look!", "walk BlackSmith", "hold right 0.4", "tap NetPlayer_*", "tap Panel_NetPlayerInformation/Item_11730")
assert ann.sees("see Reinforced +1"), "the smith has reinforced what a player wears: others see it on him as it was"
server.stop()
