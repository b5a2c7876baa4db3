#!/usr/bin/env python3
"""Writes the bodies and armour sets of the heroes.

figures.py SOURCES OUT    all files, of tools/figures.shapes and assets/design/looks.tsv
"""
import csv
import json
import sys
from pathlib import Path

RARITIES = ["COMMON", "GREAT", "RARE", "EPIC", "ANCIENT", "LEGENDARY"]
PLAIN = "default"


def numbers(text):
    return [float(number) for number in text.split()]


def table(path):
    lines = [line for line in path.read_text().splitlines() if not line.startswith("#")]
    return list(csv.DictReader(lines, delimiter="\t"))


class Shapes:
    """Colours by owner and layers by name, as tools/figures.shapes lists them."""

    def __init__(self, path):
        self.colours, self.layers = {}, {}
        for number, line in enumerate(path.read_text().splitlines(), 1):
            words = line.split()
            if not words or words[0] == "#":
                continue
            try:
                self.read(line, words)
            except (KeyError, ValueError) as problem:
                sys.exit(f"{path}:{number}: can't read \"{line}\": {problem}")

    def read(self, line, words):
        if words[0] in ("COLOURS", "HERO", "RARITY"):
            self.kind, self.target = "colours", self.colours.setdefault(" ".join(words[1:]), {})
        elif words[0] == "LAYER":
            self.kind, self.target = "layer", self.layers.setdefault(" ".join(words[1:]), [])
        elif self.kind == "colours":
            self.target[words[0]] = line.split(None, 1)[1].strip()
        elif len(words) == 1:
            self.bone = words[0]
        else:
            self.target.append(self.solid(line))

    def solid(self, line):
        mirrored = line.startswith("±")
        kind, rest = line.lstrip("± ").split(None, 1)
        *places, last = rest.split(",")
        *last, colour = last.split()
        at, scale, turn = [numbers(place) for place in places + [" ".join(last)] + [""]][:3]
        part = {"solid": kind, "bone": self.bone, "at": at, "scale": scale}
        if turn:
            part["turn"] = turn
        if mirrored:
            part["mirrored"] = True
        return part, colour


class Figures:
    def __init__(self, shapes, out):
        self.shapes, self.out = shapes, out

    def write(self, path, record):
        path = self.out / (path + ".json")
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(json.dumps(record))

    def mesh(self, name, hero, layers, colours):
        """One mesh of all solids of the layers. A woman's trunk is narrower."""
        colours = self.shapes.colours[""] | self.shapes.colours[hero] | colours
        materials, parts = [], []
        for layer in layers:
            for part, colour in self.shapes.layers[layer]:
                part, written = dict(part), colours[colour]
                if hero == "Runa" and part["bone"] in ("Spine", "Hips"):
                    part["at"] = [part["at"][0] * 0.88, part["at"][1], part["at"][2] * 0.88]
                    part["scale"] = [part["scale"][0] * 0.88, part["scale"][1], part["scale"][2] * 0.88]
                if written not in materials:
                    materials.append(written)
                parts.append(part | {"material": materials.index(written)})
        self.write("Meshes/" + name, {"materials": materials, "parts": parts})

    def part(self, folder, name, mesh):
        for ending in ("", "_menu"):
            self.write(f"{folder}/Prefabs/{name}{ending}",
                       {"name": name, "use": "Hero/Part", "set": {"Skin#Runtime.SkinnedMesh": {"mesh": mesh}}})

    def armour(self, hero, number, body, pants, colours):
        for piece, layers in (("body", body), ("pants", pants)):
            name = f"armor_{number}_{piece}"
            self.mesh(f"Hero/{hero}/{name}", hero, layers, colours)
            self.part(f"Hero/{hero}/Armor{number}", name, f"Hero/{hero}/{name}")
        self.part(f"Hero/{hero}/Armor{number}", f"armor_{number}_hair", f"Hero/{hero}/hair")

    def hero(self, hero, looks):
        self.mesh(f"Hero/{hero}/body", hero, ["body"], {})
        self.part(f"Hero/{hero}/Body", "body", f"Hero/{hero}/body")
        self.mesh(f"Hero/{hero}/hair", hero, ["hair " + hero], {})
        self.armour(hero, PLAIN, ["tunic"], ["pants"], {})
        for look in looks:
            for rarity, grade in enumerate(RARITIES, 1):
                self.set(hero, int(look["look"]) * 10 + rarity, look, grade)
        # The hero selection asks for set 1.
        self.set(hero, 1, looks[0], RARITIES[0])

    def set(self, hero, number, look, grade):
        shoulder = "one " if grade == "COMMON" else ""
        body = ["tunic", "body " + grade, shoulder + "shoulder " + look["armour"], "sign " + look["armour"]]
        pants = ["pants", "pants " + grade, "skirt " + look["armour"]]
        known = self.shapes.layers
        self.armour(hero, number, [name for name in body if name in known], [name for name in pants if name in known],
                    self.shapes.colours[grade])


def main(sources, out):
    figures = Figures(Shapes(Path(sources) / "tools/figures.shapes"), Path(out))
    looks = table(Path(sources) / "assets/design/looks.tsv")
    for hero in ("Korvath", "Runa"):
        figures.hero(hero, [look for look in looks if look["hero"] == hero])


if __name__ == "__main__":
    if len(sys.argv) != 3:
        sys.exit(__doc__)
    main(*sys.argv[1:])
