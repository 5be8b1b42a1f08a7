"""Reads the folder schema/: what the game's enumerations, data tables, server records and events look like.

The compiler (schemac) writes C++ from it, the packer (pack) turns rows into table files with it.
docs/tables.md tells how the schema files are written.
"""
import pathlib
import re
from dataclasses import dataclass, field

SCHEMA = pathlib.Path(__file__).resolve().parent.parent / 'schema'

# Bytes of each type in a table file; an enumeration is stored as an int32, a string has a length of its own.
WIDTHS = {'int32': 4, 'int16': 2, 'int64': 8, 'float': 4, 'bool': 1, 'string': 0}

# A column of resource ids refers to the table that says what they are.
RESOURCES = {'prefab': 'Resource_Prefab', 'texture': 'Resource_Texture', 'sound': 'Resource_Sound'}

# Types of a record's fields besides other records. A flag is true for every number but 0, a bool for 1 only; a date
# comes as a text, a unix_date in seconds since 1970; a stamp comes as a date's text and is kept in such seconds.
FIELD_TYPES = ['int32', 'int64', 'float', 'bool', 'flag', 'string', 'date', 'unix_date', 'stamp']


class SchemaError(Exception):
    """A mistake in a schema file; the text names file and line."""


@dataclass
class Enum:
    name: str
    comment: str
    source: str
    kind: str = ''  # the enumeration that says of what kind a member is, or ''
    members: dict = field(default_factory=dict)  # name -> number, in the order of the numbers
    kinds: dict = field(default_factory=dict)  # name -> its kind, for those that have one
    comments: dict = field(default_factory=dict)  # name -> what stands beside it


@dataclass
class Reference:
    """The column holds keys of `table`, or values of its column `column`."""
    table: str
    column: str = '_key'
    when: str = ''  # only in rows whose column `when` holds one of `values`
    values: tuple = ()


@dataclass
class Column:
    name: str
    type: str
    count: int  # elements of an array, 0 for a single value
    comment: str
    where: str
    references: list = field(default_factory=list)


@dataclass
class Table:
    name: str
    shape: str  # the shape whose columns come first, or ''
    comment: str
    source: str
    where: str
    bytes: int | None  # stated size of a row without its strings
    registered: bool = True
    key_version: int = 1
    own_columns: list = field(default_factory=list)
    columns: list = field(default_factory=list)  # with those of the shape


@dataclass
class Field:
    name: str
    type: str
    many: str  # '' for one, '[]' for a list, '[20]' for numbered keys, '{id}' for records found by their field id
    key: str | None  # in the server's reply; None when it is only kept on the device
    start: str  # what the constructor without a reply gives it, '' for nothing
    comment: str
    where: str


@dataclass
class Record:
    name: str
    comment: str
    source: str
    where: str
    base: str  # the record that it is but for its name, or ''
    missing: str  # logged when there is no reply to read, '' for silence
    is_fault: bool  # whether that is logged as an error
    fields: list = field(default_factory=list)
    members: list = field(default_factory=list)  # lines of C++, written by hand elsewhere; // begins a group of them

    @property
    def is_sent(self):
        return any(part.key is not None for part in self.fields)


@dataclass
class Event:
    name: str
    number: int
    class_name: str  # '' if it has none, or one that is written by hand
    comment: str
    where: str
    enums: dict = field(default_factory=dict)  # name -> members, of its own
    fields: list = field(default_factory=list)  # (name, type, start value or '')


class Schema:
    def __init__(self, folder=SCHEMA):
        self.enums, self.shapes, self.tables, self.records, self.events = {}, {}, {}, {}, {}
        self.includes = {}  # source -> what its records include
        self.files = [path for kind in ('enums', 'tables', 'records', 'events')
                      for path in sorted(folder.glob(f'{kind}/*.schema'))]
        for path in self.files:
            self._read(path, path.relative_to(folder.parent).as_posix())
        for enum in self.enums.values():
            self._check_kinds(enum)
        for table in [*self.shapes.values(), *self.tables.values()]:
            self._complete(table)
        for table in [*self.shapes.values(), *self.tables.values()]:
            self._check_references(table)
        for record in self.records.values():
            for part in record.fields:
                if part.type not in FIELD_TYPES and part.type not in self.records:
                    raise SchemaError(f'{part.where}: unknown type {part.type}')
        order = folder / 'tables' / 'load_order'
        named = [line for line in order.read_text().split('\n') if line and not line.startswith('#')]
        for name in named:
            if name not in self.tables:
                raise SchemaError(f'{order.name}: there is no table {name}')
        self.load_order = [self.tables[name] for name in dict.fromkeys([*named, *self.tables])
                           if self.tables[name].registered]

    def is_enum(self, type_name):
        return type_name in self.enums

    def _read(self, path, shown):
        current = None
        for number, text in enumerate(path.read_text().split('\n'), 1):
            where = f'{shown}:{number}'
            text, _, comment = (text if not text.startswith('#') else '').partition(' # ')
            if not text.strip():
                continue
            if match := re.fullmatch(r'include ("[\w./]+")', text.strip()):
                self.includes.setdefault(shown, []).append(match[1])
            elif not text.startswith(' '):
                current = self._heading(text.strip(), comment.strip(), shown, where)
            elif current is None:
                raise SchemaError(f'{where}: an indented line before the first heading')
            elif isinstance(current, Enum):
                self._member(current, text.strip(), comment.strip(), where)
            elif isinstance(current, Event):
                self._payload(current, text.strip(), where)
            elif isinstance(current, Record):
                self._fields(current, text.strip(), comment.strip(), where)
            elif text.strip().startswith('->'):
                if not current.own_columns:
                    raise SchemaError(f'{where}: a reference without a column')
                current.own_columns[-1].references.append(self._reference(text, where))
            else:
                self._column(current, text, comment.strip(), where)

    def _heading(self, text, comment, source, where):
        if match := re.fullmatch(r'record (\w+)(?:: (\w+))?(?:, (silent|says|notes)(?: (.+))?)?', text):
            name, base, how, missing = match.groups()
            if name in self.records:
                raise SchemaError(f'{where}: there are two records {name}')
            if base and (base not in self.records or self.records[base].source != source):
                raise SchemaError(f'{where}: there is no record {base} above it')
            missing = '' if how == 'silent' else missing or 'NO DATA'
            self.records[name] = Record(name, comment, source, where, base or '', missing, how != 'notes')
            return self.records[name]
        if match := re.fullmatch(r'event (\w+) = (\d+)(?:, (no class|class \w+))?', text):
            name, number, class_name = match[1], int(match[2]), (match[3] or f'class {match[1]}').removeprefix('class ')
            if name in self.events or any(event.number == number for event in self.events.values()):
                raise SchemaError(f'{where}: there are two events {name}, or of the number {number}')
            self.events[name] = Event(name, number, '' if match[3] == 'no class' else class_name, comment, where)
            return self.events[name]
        match = re.fullmatch(r'(enum|shape|table) (\w+)(?:: (\w+))?((?:, [\w ]+)*)', text)
        if not match:
            raise SchemaError(f'{where}: expected "enum", "shape", "table", "record" or "event", and a name')
        kind, name, shape, options = match.groups()
        home = {'enum': self.enums, 'shape': self.shapes, 'table': self.tables}[kind]
        if name in home:
            raise SchemaError(f'{where}: there are two {kind}s {name}')
        if kind == 'enum':
            home[name] = Enum(name, comment, source, shape or '')
            return home[name]
        table = home[name] = Table(name, shape or '', comment, source, where, None)
        for option in filter(None, options.split(', ')):
            if match := re.fullmatch(r'(\d+) bytes', option):
                table.bytes = int(match[1])
            elif match := re.fullmatch(r'key version (\d+)', option):
                table.key_version = int(match[1])
            elif option == 'unregistered':
                table.registered = False
            else:
                raise SchemaError(f'{where}: unknown option "{option}"')
        return table

    def _member(self, enum, text, comment, where):
        match = re.fullmatch(r'(\w+) += (-?\d+)(?: +: (\w+))?', text)
        if not match:
            raise SchemaError(f'{where}: expected "NAME = NUMBER" or "NAME = NUMBER : KIND"')
        name, number = match[1], int(match[2])
        if name in enum.members or enum.members and number <= max(enum.members.values()):
            raise SchemaError(f'{where}: {name} = {number} repeats a member or is out of order')
        enum.members[name] = number
        if match[3]:
            enum.kinds[name] = match[3]
        if comment:
            enum.comments[name] = comment

    def _check_kinds(self, enum):
        kinds = self.enums.get(enum.kind)
        if enum.kind and (not kinds or kinds.source != enum.source):
            raise SchemaError(f'{enum.source}: there is no enum {enum.kind}, of which {enum.name} takes its kinds')
        known = kinds.members if kinds else {}
        for name, kind in enum.kinds.items():
            if kind not in known:
                raise SchemaError(f'{enum.source}: {name} is of an unknown kind, {kind}')

    def _payload(self, event, text, where):
        if match := re.fullmatch(r'enum (\w+) +(\w+(?:, \w+)*,?)', text):
            event.enums[match[1]] = match[2].rstrip(',').split(', ')
        elif event.enums and not event.fields and re.fullmatch(r'\w+(?:, \w+)*,?', text):
            event.enums[[*event.enums][-1]] += text.rstrip(',').split(', ')  # the list goes on
        elif match := re.fullmatch(r'(\w+(?:, \w+)*) +(\w+\*?)(?: = (\S+))?', text):
            known = ['int32', 'int64', 'float', 'bool', 'string', 'values', *self.records, *event.enums]
            if match[2] not in known and not re.fullmatch(r'\w+\*|E[A-Z]\w+', match[2]):
                raise SchemaError(f'{where}: unknown type {match[2]}')
            event.fields += [(name, match[2], match[3] or '') for name in match[1].split(', ')]
        else:
            raise SchemaError(f'{where}: expected "NAME TYPE", "NAME TYPE = START" or "enum NAME MEMBER, ..."')

    def _column(self, table, text, comment, where):
        match = re.fullmatch(r' +(\w+) +(\w+)(?:\[(\d+)\])?( +-> .+?)? *', text)
        if not match:
            raise SchemaError(f'{where}: expected "NAME TYPE", "NAME TYPE[COUNT]" or "NAME TYPE -> TABLE"')
        name, type_name, count, reference = match.groups()
        column = Column(name, type_name, int(count or 0), comment, where)
        if reference:
            column.references.append(self._reference(reference, where))
        if type_name in RESOURCES:
            column.references.append(Reference(RESOURCES[type_name]))
        table.own_columns.append(column)

    @staticmethod
    def _fields(record, text, comment, where):
        if text.startswith('//') or text.endswith(';'):
            record.members.append(text + (f'  // {comment}' if comment else ''))
            return
        match = re.fullmatch(r'([\w., ]+?) +(\w+)(\[\d*\]|\{\w+\})?(?: +(local)|(?: +from +([\w#]+))?)(?: += (\w+))?', text)
        if not match:
            raise SchemaError(f'{where}: expected "NAME TYPE", "NAME TYPE from KEY", "NAME TYPE local" or C++ ending in ;')
        names, type_name, many, local, key, start = match.groups()
        for name in names.split(', '):
            first, _, last = name.partition('..')
            stem, number = re.fullmatch(r'(.*?)(\d*)', first).groups()
            run = [first] if not last else [f'{stem}{i}' for i in range(int(number), int(last.removeprefix(stem)) + 1)]
            for each in run:
                record.fields.append(Field(each, type_name, many or '', None if local else key or each, start or '',
                                           comment if each == run[0] else '', where))

    @staticmethod
    def _reference(text, where):
        match = re.fullmatch(r' *-> (\w+)(?:\.(\w+))?(?: when (\w+) (\w+(?:, \w+)*))? *', text)
        if not match:
            raise SchemaError(f'{where}: expected "-> TABLE", "-> TABLE.COLUMN" or "-> TABLE when COLUMN VALUE, ..."')
        table, column, when, values = match.groups()
        return Reference(table, column or '_key', when or '', tuple((values or '').split(', ')))

    def _complete(self, table):
        if table.shape and table.shape not in self.shapes:
            raise SchemaError(f'{table.where}: there is no shape {table.shape}')
        shape_columns = self.shapes[table.shape].own_columns if table.shape else []
        table.columns = [*shape_columns, *table.own_columns]
        if not table.columns or table.columns[0].name != '_key':
            raise SchemaError(f'{table.where}: the first column must be _key')
        names = set()
        for column in table.columns:
            if column.type not in WIDTHS and not self.is_enum(column.type):
                raise SchemaError(f'{column.where}: unknown type {column.type}')
            if column.name in names:
                raise SchemaError(f'{column.where}: there are two columns {column.name}')
            names.add(column.name)
        size = sum(WIDTHS.get(column.type, 4) * (column.count or 1) for column in table.columns)
        if table.bytes is not None and table.bytes != size:
            raise SchemaError(f'{table.where}: the columns of {table.name} take {size} bytes, not {table.bytes}')

    def _check_references(self, table):
        columns = {column.name: column for column in table.columns}
        for column in table.own_columns:
            for reference in column.references:
                target = self.tables.get(reference.table)
                if not target or reference.column not in [other.name for other in target.columns]:
                    raise SchemaError(f'{column.where}: there is no {reference.table}.{reference.column}')
                if reference.when:
                    kind = self.enums.get(columns[reference.when].type) if reference.when in columns else None
                    if not kind or not set(reference.values) <= set(kind.members):
                        raise SchemaError(f'{column.where}: no such values of {reference.when}')
