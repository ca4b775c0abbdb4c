"""Reads the table files; content/tables/README.md tells how they are written."""
import functools
import re
from decimal import Decimal

COMMON = re.compile(r'(\(?[\w{}=.]+\)?) =(?: (.*))?$')
RANGE = re.compile(r'(\d+)\.\.(\d+)$')
FORMULA = re.compile(r'\{([^{}]+?)(?::(0\d))?\}')             # {n + 1}, with leading zeros {n:02}
COLUMNS = re.compile(r'\{(\w+)=(\d+)\.\.(\d+)\}')
NUMBER = re.compile(r'-?(0|[1-9]\d*)(\.\d+)?$')


def text_of(value):
    """Whole numbers as they are, others with four figures and never with an exponent; lists with commas."""
    if isinstance(value, float):
        return format(Decimal(f'{value:.4g}').normalize() + 0, 'f')
    if isinstance(value, (list, tuple, range)):
        return ','.join(map(text_of, value))
    return str(int(value) if isinstance(value, bool) else value)


def value_of(text):
    """A number if the text is one, written the way numbers are: "1.10" may be a version."""
    if NUMBER.match(text):
        if '.' not in text:
            return int(text) if len(text) < 16 else float(text)
        if not text.endswith('0'):
            return float(text)
    return text


# What formulas may use, besides Python's own functions. The colours are those of icons on dark ground.

rarity_tint = '#C9D2D3 #9BDC72 #7CC4FF #B79EFF #FF9BC8 #FF8A6E #FFD659 #6FF5E4'.split()
element_tint = '#C9D2D3 #F1EBDD #D9BFFF #FF9A6E #8CCBFF #9BF0C4 #FFE25A #E3B27C'.split()


def rgb(colour):
    """'#D8A23C' as the game's tables write colours."""
    return [int(colour[i:i + 2], 16) for i in (1, 3, 5)] + [255]


def steps(values, number):
    """The value of a ladder like "1 2.5 4" at a step, the first being 0."""
    value = values.split()[number]
    return float(value) if '.' in value and NUMBER.match(value) else value_of(value)


def pick(name, pairs):
    """The value that "atk=1 hp=2 =3" gives for a name; the one without a name serves all others."""
    found = dict(pair.split('=', 1) for pair in pairs.split())
    return value_of(found[str(name)] if str(name) in found else found[''])


def figures(value, count=2):
    """Rounded to so many figures, for prices and percentages that people read."""
    return value_of(text_of(float(f'{value:.{count}g}')))


def fixed(text):
    """A value that doesn't grow, from "30%" or "8"."""
    return f'{text[:-1]},0,0,1,PER' if str(text).endswith('%') else f'{text},0,0,2,FIX' if text else ''


RARITIES = 'Common Uncommon Rare Elite Hero Epic Legend Myth'.split()
ELEMENTS = 'None Physical Magical Fire Water Wind Thunder Earth'.split()
USABLE = {name: globals()[name] for name in 'rgb steps pick figures fixed RARITIES ELEMENTS rarity_tint element_tint'.split()}
compiled = functools.cache(lambda formula: compile(formula.strip(), formula, 'eval'))


class Row(dict):
    """The values of a row by column. Each is worked out when it is first asked for, by a formula or at the end."""

    def __init__(self, cells):
        super().__init__(USABLE)
        self.cells = dict(cells)

    def __missing__(self, column):
        cell = self.cells.pop(column)        # a formula that needs itself finds nothing
        try:
            value = self.work_out(cell)
        except (KeyError, StopIteration) as error:
            raise ValueError(f'{column} = {cell}: nothing found for {error}')
        self[column] = value = value_of(value) if isinstance(value, str) else value
        return value

    def work_out(self, cell):
        whole = FORMULA.fullmatch(cell)
        if whole and not whole[2]:
            return eval(compiled(whole[1]), self)
        text = FORMULA.sub(lambda found: text_of(eval(compiled(found[1]), self)).zfill(int(found[2] or 0)), cell)
        if '{' in text:
            raise ValueError(f'no braces inside a formula: {cell}')
        return text


def spread(cells):
    """A row for each number of 1..20 and for each word of a|b|c; of two such cells the left one changes more slowly."""
    for column, cell in cells.items():
        found = RANGE.match(cell)
        values = range(int(found[1]), int(found[2]) + 1) if found else cell.split('|')
        if len(values) != 1 or found:
            for value in values:
                yield from spread({**cells, column: str(value)})
            return
    yield cells


class Table:
    def __init__(self, path):
        self.path, self.lines = path, []        # numbered, until they are read
        self.rows = []
        self.common, self.header, self.helpers = {}, None, set()

    def column(self, name):
        """A name in brackets is a helper: formulas use it, the game never sees it."""
        name = name.strip()
        if name.startswith('('):
            name = name[1:-1]
            self.helpers.add(name)
        return name

    def read(self, line):
        found = COMMON.match(line)
        if not line:
            self.header = None
        elif found:
            self.set_common(self.column(found[1]), found[2] or '')
        elif self.header is None:
            self.header = [self.column(name) for name in line.split('\t')]
        else:
            cells = [cell.strip() for cell in line.split('\t')]
            if cells[0].strip('()') == self.header[0]:
                raise ValueError('an empty line is missing before new columns')
            if len(cells) > len(self.header):
                raise ValueError(f'{len(cells)} cells for {len(self.header)} columns')
            own = {column: cell for column, cell in zip(self.header, cells) if cell}
            rest = {column: cell for column, cell in self.common.items() if column not in own}
            for row in spread(own | rest):
                self.rows.append(self.finish(row, own))

    def end(self):
        if self.common and not self.rows:       # a table of single values
            self.rows.append(self.finish(self.common, {}))

    def set_common(self, column, cell):
        """A value for the rows below. tier{t=0..9}_power = {1 + t} stands for ten columns."""
        several = COLUMNS.search(column)
        if not several:
            self.common[column] = cell
            return
        for number in range(int(several[2]), int(several[3]) + 1):
            self.set_common(column.replace(several[0], str(number), 1), re.sub(rf'\b{several[1]}\b', str(number), cell))

    def finish(self, cells, own):
        """The columns that say something. The row's own helpers stay, in brackets, for other tables to look at."""
        values = Row(cells)
        row = {}
        for column in cells:
            if column in self.helpers:
                if column in own:
                    row[f'({column})'] = values[column]
            elif values[column] not in ('', '-'):
                value = values[column]
                row[column] = value if isinstance(value, (str, int)) else value_of(text_of(value))
        return row


def read_folder(folder):
    """All tables: name to rows. A table that looks at another has it read first."""
    tables, reading = {}, []
    for path in sorted(folder.glob('*.tsv')):
        table = Table(path)                     # for what stands before the first name
        for number, line in enumerate(path.read_text(encoding='utf-8').split('\n'), 1):
            line = line.rstrip()
            if line.startswith('['):
                table = Table(path)
                for name in line[1:-1].split():
                    if name in tables:
                        raise SystemExit(f'{path}:{number}: {name} stands in two places')
                    tables[name] = table
            elif not line.startswith('#'):
                table.lines.append((number, line))

    def rows(name):
        """Those of the table that is being read, as far as it is."""
        table = tables[name]
        if table in reading[:-1]:
            raise ValueError(f'{name} is needed to work out {name}')
        if table.lines and table not in reading:
            reading.append(table)
            try:
                for number, line in table.lines:
                    table.read(line)
                table.end()
            except Exception as error:
                raise SystemExit(f'{table.path}:{number}: {type(error).__name__}: {error}')
            table.lines = []
            reading.pop()
        return table.rows

    def find(name, key):
        """The row of a table with that dataId, or that id."""
        return next(row for row in rows(name) if key in (row.get('dataId'), row.get('id'), row.get('productKey')))

    USABLE.update(rows=rows, find=find)
    return {name: rows(name) for name in tables}
