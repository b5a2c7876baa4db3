"""What people write for the build: the tables in assets/design and assets/terms, with tabs between the cells, and JSON.

Whatever is wrong in a file ends the build with its place there and with what was expected.
"""
import json
import math
import sys


class Cell(str):
    """A text that knows where it stands."""

    place = ""

    def refuse(self, expected):
        sys.exit(f'{self.place}: expected {expected}, found "{self}"')


class Row(dict):
    def __init__(self, path, cells):
        super().__init__(cells)
        self.path = path

    def __missing__(self, column):
        sys.exit(f"{self.path}: there is no column {column}")


class Named(dict):
    """Rows by the names in one of their columns."""

    def __init__(self, path, column, rows):
        super().__init__((row[column], row) for row in rows)
        self.path, self.column = path, column

    def __missing__(self, name):
        if isinstance(name, Cell):
            name.refuse(f"a {self.column} of {self.path}")
        sys.exit(f'{self.path}: there is no row whose {self.column} is "{name}"')


class Table:
    """`optional` columns at the end may be left out of a row."""

    def __init__(self, path, optional=0):
        self.path = path
        self.columns, self.rows = None, []
        for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
            if not line.strip() or line.startswith("#"):
                continue
            texts = line.split("\t")
            if self.columns is None:
                self.columns = [text.strip() for text in texts]
            else:
                self.rows.append(self.row(f"{path}:{number}", texts, optional))

    def row(self, place, texts, optional):
        most = len(self.columns)
        if len(texts) > most:
            sys.exit(f"{place}: {len(texts)} cells, but the first row names {most}")
        if len(texts) < most - optional:
            sys.exit(f"{place}: the row ends before the column {self.columns[len(texts)]}")
        cells = {}
        for column, text in zip(self.columns, texts + [""] * (most - len(texts))):
            cells[column] = Cell(text.strip())
            cells[column].place = f"{place}, {column}"
        return Row(self.path, cells)

    def __iter__(self):
        return iter(self.rows)

    def by(self, column):
        return Named(self.path, column, self.rows)


def number(cell, least=-math.inf):
    try:
        value = float(cell)
    except ValueError:
        value = math.nan
    if not math.isfinite(value) or value < least:
        cell.refuse("a number" if least == -math.inf else f"a number of at least {least}")
    return int(value) if value == int(value) else value


def count(cell):
    value = number(cell, 1)
    return value if isinstance(value, int) else cell.refuse("a whole number")


def parsed(path):
    try:
        return json.loads(path.read_text(encoding="utf-8"))
    except json.JSONDecodeError as error:
        sys.exit(f"{path}:{error.lineno}: {error.msg}")
