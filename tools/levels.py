#!/usr/bin/env python3
"""Writes the chapter files that the game reads from the levels drawn in assets/levels, and the list of their map pieces.

    levels.py ASSETS OUT

ASSETS/levels/<Chapter>.txt becomes OUT/Configs/Chapters/<Chapter>.json, and each of its levels a scene that shows only
that one, OUT/scenes/<Chapter>/<Level>.json; docs/levels.md describes the drawings.
"""
import json
import re
import sys
from pathlib import Path

from tables import parsed

COLUMNS = 9
DEEPEST = 13
SHARED_PIECES = {
    "obstacles": ["Block", "BlockHigh", "BlockCracked", "BlockPair", "Pillar", "PillarTopped", "PillarBroken", "Boulder",
                  "Stones", "Barrier"],
    "water": ["Water"],
    "permanentFeatures": ["Slab"],
}
# What a sign in a drawing stands for. "#" is one of many, see rock().
PIECES = {"+": "PillarTopped", "=": "Barrier", "~": "Water"}
WALKABLE = {",": "Slab", "@": "Slab"}
OBJECTS = {
    "^": "Prefabs/Hazards/Spikes",
    ">": "Prefabs/Hazards/HorizontalSaw",
    "!": "Prefabs/Hazards/VerticalSaw",
    "%": "Prefabs/Hazards/SlowPool",
    "@": "Prefabs/Creatures/Npc/Angel",
}
FLOOR, WAVE_PLACE = ".", "*"
HIGH_BLOCKS = "#+="
BLOCKS = HIGH_BLOCKS + "~"
SAWS = ">!"
MERCHANT = 4, 2  # the cell in which he waits for the hero
FREE_ROWS = 5  # straight ahead of the door
STRIKES = {"^": [(0, 0)], ">": [(x, 0) for x in range(4)], "!": [(0, y) for y in range(4)]}  # the cells of each


class Level:
    def __init__(self, line, name, height, waves, cooldown):
        self.line, self.name, self.height, self.total_waves, self.cooldown = line, name, height, waves, cooldown
        self.rows, self.waves = [], []


class Chapter:
    """One drawn file: the creatures' letters, the place's own pieces, and the stages with their levels."""

    def __init__(self, path, monsters):
        self.path, self.number = path, 0
        self.name, self.height, self.heroes, self.props = path.stem, 12, [], []
        self.letters = {}
        self.stages, self.bosses = [], []
        levels = None
        for self.number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
            if not line or line.startswith("# "):
                continue
            word, *rest = line.split()
            if word == "height":
                self.height = self.depth(rest[0])
            elif word == "pieces":
                self.props = rest
            elif word == "tutorials":
                self.heroes = [int(hero) for hero in rest]
            elif word == "stages":
                levels = []
                first, _, last = rest[0].partition("-")
                self.stages.append((rest[1], int(first), int(last or first), levels))
            elif word == "boss":
                levels = []
                self.bosses.append(([int(stage) for stage in rest], levels))
            elif word == "level":
                if levels is None:
                    self.fail('expected "stages" or "boss" before the first level')
                levels.append(self.level(line))
            elif word == "wave":
                if not levels:
                    self.fail("expected a level before its wave")
                if unknown := [sign for sign in rest[0] if sign != FLOOR and sign not in self.letters]:
                    self.fail(f'expected "." or a creature\'s letter from the head of the file, found "{unknown[0]}"')
                levels[-1].waves.append(rest[0])
            elif len(word) == 1 and len(rest) == 1:
                if rest[0] not in monsters:
                    self.fail(f"there is no creature {rest[0]}")
                self.letters[word] = monsters[rest[0]]
            elif levels and len(line) == COLUMNS:
                levels[-1].rows.append(line)
            else:
                self.fail("expected a keyword, a creature's letter or a row of nine cells")

    def fail(self, problem):
        sys.exit(f"{self.path}:{self.number}: {problem}")

    def level(self, line):
        form = re.fullmatch(r"level (\S+)(?: height (\d+))?(?: waves (\d+)(?: every (\d+))?)?", line)
        if not form:
            self.fail('expected "level NAME", "height H", "waves N" and "every S", in this order')
        name, height, *numbers = form.groups()
        return Level(self.number, name, self.depth(height or 0), *(int(number or 0) for number in numbers))

    def depth(self, height):
        if int(height) > DEEPEST:
            self.fail(f"{DEEPEST} is the greatest height: in a deeper level the door lies behind the top bar")
        return int(height)

    def rock(self, x, y):
        """Every third block is one of the place's own things; which one depends on the place alone."""
        mark = x * 7 + y * 13 + x * y
        if mark % 3 == 0 and self.props:
            return self.props[mark // 3 % len(self.props)]
        plain = SHARED_PIECES["obstacles"]
        return plain[mark % len(plain)]

    def content(self, level):
        self.number = level.line
        self.refuse_traps(level)
        self.refuse_crowded_merchant(level)
        self.refuse_closed_ways(level)
        creatures, meshes, walkable, spawns = [], [], [], []

        def piece(name, x, y):
            return {"descriptor": {"id": name}, "position": {"x": x, "y": y}, "rotation": {"y": (x + y) % 4 * 90}}

        for y, row in enumerate(level.rows):
            for x, sign in enumerate(row):
                place = {"x": x, "y": y}
                if sign in WALKABLE:
                    walkable.append(piece(WALKABLE[sign], x, y))
                if sign == "#":
                    meshes.append(piece(self.rock(x, y), x, y))
                elif sign in PIECES:
                    meshes.append(piece(PIECES[sign], x, y))
                elif sign in OBJECTS:
                    creatures.append({"prefab": OBJECTS[sign], "position": place})
                elif sign in self.letters:
                    creatures.append({"monsterId": self.letters[sign], "position": place})
                elif sign == WAVE_PLACE:
                    spawns.append(place)
                elif sign != FLOOR and sign not in WALKABLE:
                    self.fail(f'level {level.name}: nothing is known as "{sign}"')
        written = {"name": level.name, "creatures": creatures, "meshes": meshes}
        if level.height:
            written["height"] = level.height
        if walkable:
            written["walkableMeshes"] = walkable
        if level.waves:
            written |= {"totalWaves": level.total_waves, "waveCooldownSec": level.cooldown,
                        "waves": [self.wave(level, number, spawns) for number in range(1, len(level.waves) + 1)]}
        return written

    def refuse_traps(self, level):
        """Nobody can step aside in a way that is one cell wide, nor see a saw behind a block."""
        def blocked(x, y):
            return not (0 <= x < COLUMNS and 0 <= y < len(level.rows)) or level.rows[y][x] in BLOCKS

        for y, row in enumerate(level.rows):
            for x, sign in enumerate(row):
                for left, top in ((x + dx, y + dy) for dx, dy in STRIKES.get(sign, [])):
                    between_rocks = blocked(left - 1, top) and blocked(left + 1, top)
                    if not blocked(left, top) and (between_rocks or blocked(left, top - 1) and blocked(left, top + 1)):
                        self.fail(f'level {level.name}: the "{sign}" in row {y + 1} strikes in a way one cell wide')
                    below = level.rows[top + 1][left:left + 1] if top + 1 < len(level.rows) else ""
                    if sign in SAWS and below and below in HIGH_BLOCKS:
                        self.fail(f'level {level.name}: a block hides the saw of row {y + 1}')

    def obstacles(self, level):
        """Whatever stops, slows or strikes: its sign, its row, and the cells that it takes."""
        for y, row in enumerate(level.rows):
            for x, sign in enumerate(row):
                if sign in BLOCKS + "%" or sign in STRIKES:
                    yield sign, y + 1, [(x + dx, y + dy) for dx, dy in STRIKES.get(sign, [(0, 0)])]

    def refuse_crowded_merchant(self, level):
        """His figure is as high as two cells."""
        x, y = MERCHANT
        for sign, row, cells in self.obstacles(level):
            if MERCHANT in cells:
                self.fail(f'level {level.name}: a merchant would stand in the "{sign}" of row {row}')
            if sign in STRIKES and (x, y - 1) in cells:
                self.fail(f'level {level.name}: a merchant would hide the "{sign}" of row {row}')

    def refuse_closed_ways(self, level):
        """Who comes in with "up" held is five rows farther within a second, and his own figure hides what stops him."""
        middle, stop = COLUMNS // 2, len(level.rows) - 1
        for sign, row, cells in self.obstacles(level):
            if any(x == middle and y > stop - FREE_ROWS for x, y in cells):
                self.fail(f'level {level.name}: the "{sign}" of row {row} is in the way of who runs up from the door; '
                          f"keep the middle column of the last {FREE_ROWS} rows free")

        def free(x, y):
            return 0 <= x < COLUMNS and 0 <= y <= stop and level.rows[y][x] not in BLOCKS

        while free(middle, stop - 1):
            stop -= 1
        for sign, row, cells in self.obstacles(level):
            if (middle, stop) in cells:
                self.fail(f'level {level.name}: who runs up from the door is stopped in the "{sign}" of row {row}')
        reached = [(middle, stop)]
        for x, y in reached:
            reached += [cell for cell in ((x - 1, y), (x + 1, y), (x, y - 1), (x, y + 1))
                        if free(*cell) and cell not in reached]
        if all(y > 0 for _, y in reached):
            self.fail(f"level {level.name}: who runs up from the door ends in a pocket in row {stop + 1}; "
                      "open it above, or close it below")

    def wave(self, level, number, spawns):
        """A wave has a sign for each place that the drawing marks, in reading order."""
        signs = level.waves[number - 1]
        if len(signs) != len(spawns):
            self.fail(f"level {level.name}: wave {number} has {len(signs)} signs for {len(spawns)} places")
        return {"name": f"{level.name} {number}",
                "creatures": [{"monsterId": self.letters[sign], "position": place}
                              for sign, place in zip(signs, spawns) if sign != FLOOR]}

    def written(self):
        def drawn(levels):
            return [self.content(level) for level in levels]

        record = {"name": self.name, "initialDamageBonusPc": 0, "initialHpBonusPc": 0, "initialCoinBonusPc": 0,
                  "hpGrowthPc": 25, "coinGrowthPc": 15, "xpGrowthPc": 15, "height": self.height,
                  "stageDefs": [{"stageType": kind, "fromStage": first, "toStage": last, "levels": drawn(levels)}
                                for kind, first, last, levels in self.stages]}
        if self.heroes:
            record["tutorialDefs"] = [{"RequiredHeroId": hero} for hero in self.heroes]
        for key, (stages, levels) in zip(("bossDef", "lastBossDef"), self.bosses):
            record[key] = {"stageType": "Boss", "stages": stages, "levels": drawn(levels), "extraDamage": [], "extraHp": []}
        return record

    def pieces(self):
        def records(names):
            return [{"id": name, "template": f"res:Prefabs/Map/{self.name}/{name}"} for name in names]

        lists = {kind: records(names) for kind, names in SHARED_PIECES.items()}
        lists["obstacles"] += records(self.props)
        return {"name": self.name, **lists}


    def trials(self):
        """A scene for each level, by the level's name."""
        levels = [level for *_, levels in self.stages + self.bosses for level in levels]
        return {level.name: {"objects": [{"name": "Trial", "survives": True, "parts": [
            {"type": "Korvath.SkillTrial", "scene": self.name, "level": level.name}]}]} for level in levels}


def write(path, content):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json.dumps(content, separators=(",", ":")), encoding="utf-8")


def creatures(file):
    try:
        content = parsed(file)
        return [(record["prefab"], record["id"]) for record in (content if isinstance(content, list) else [content])]
    except KeyError as key:
        sys.exit(f"{file}: there is no key {key}")


def main():
    assets, out = map(Path, sys.argv[1:])
    monsters = dict(record for file in (assets / "Configs/Creatures").rglob("*.json") for record in creatures(file))
    chapters = [Chapter(path, monsters) for path in sorted((assets / "levels").glob("*.txt"))]
    for chapter in chapters:
        write(out / f"Configs/Chapters/{chapter.name}.json", chapter.written())
        for level, scene in chapter.trials().items():
            write(out / f"scenes/{chapter.name}/{level}.json", scene)
    write(out / "ChaptersConfig.json", {"AllChapters": [chapter.pieces() for chapter in chapters if chapter.props]})


if __name__ == "__main__":
    main()
