#!/usr/bin/env python3
"""Writes the bodies, armour sets and weapons of the heroes.

figures.py SOURCES OUT       all files, of tools/figures.shapes and assets/design/looks.tsv
figures.py sheet PICTURE     a picture of every look with every weapon, by the program as it was last built
"""
import json
import subprocess
import sys
import tempfile
from pathlib import Path

from tables import Table, count

RARITIES = ["COMMON", "GREAT", "RARE", "EPIC", "ANCIENT", "LEGENDARY"]
PLAIN = "default"
LOOKS = "assets/design/looks.tsv"
HEROES = ["Korvath", "Runa"]  # in the order of their ids
METALS = ("edge", "steel", "groove")


def numbers(text):
    return [float(number) for number in text.split()]


def volume(part):
    width, height, depth = part["scale"]
    return width * height * depth * (2 if part.get("mirrored") else 1)


def slender(part):
    """A woman's trunk is narrower."""
    if part["bone"] not in ("Spine", "Hips"):
        return part
    narrow = {key: [part[key][0] * 0.88, part[key][1], part[key][2] * 0.88] for key in ("at", "scale")}
    return part | narrow


class Shapes:
    """Colours by owner and layers by name, as tools/figures.shapes lists them."""

    def __init__(self, path):
        self.colours, self.layers, self.weapons, self.thrown = {}, {}, {}, []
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
        elif words[0] == "WEAPON":
            self.kind, self.target, self.bone = "layer", self.weapons.setdefault(words[1], []), ""
            self.thrown += words[1:2] if words[2:] else []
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
        part = {"solid": kind, "at": at, "scale": scale}
        if self.bone:
            part["bone"] = self.bone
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

    def mesh(self, name, solids, colours, materials=()):
        materials, parts = list(materials), []
        for part, colour in solids:
            written = colours[colour]
            if written not in materials:
                materials.append(written)
            parts.append(part | {"material": materials.index(written)})
        self.write("Meshes/" + name, {"materials": materials, "parts": parts})

    def clothes(self, name, hero, layers, colours):
        """One mesh of all solids of the layers."""
        solids = [solid for layer in layers for solid in self.shapes.layers[layer]]
        if hero == "Runa":
            solids = [(slender(part), colour) for part, colour in solids]
        self.mesh(name, solids, self.shapes.colours[""] | self.shapes.colours[hero] | colours)

    def weapon(self, name, solids):
        colours = self.shapes.colours[""]
        self.mesh("Weapons/" + name, solids, colours, [colours["edge"]])
        if name not in self.shapes.thrown:
            return
        largest = sorted(solids, key=lambda solid: -volume(solid[0]))[:4]
        thrown = {colour: "#F4FDFF glow 0.9" if colour in METALS else "#9FDCFF glow 0.8" for colour in colours}
        self.mesh("Missiles/" + name, largest, thrown)

    def part(self, folder, name, mesh):
        for ending in ("", "_menu"):
            self.write(f"{folder}/Prefabs/{name}{ending}",
                       {"name": name, "use": "Hero/Part", "set": {"Skin#Runtime.SkinnedMesh": {"mesh": mesh}}})

    def armour(self, hero, number, body, pants, colours):
        for piece, layers in (("body", body), ("pants", pants)):
            name = f"armor_{number}_{piece}"
            self.clothes(f"Hero/{hero}/{name}", hero, layers, colours)
            self.part(f"Hero/{hero}/Armor{number}", name, f"Hero/{hero}/{name}")
        self.part(f"Hero/{hero}/Armor{number}", f"armor_{number}_hair", f"Hero/{hero}/hair")

    def hero(self, hero, looks):
        self.clothes(f"Hero/{hero}/body", hero, ["body"], {})
        self.part(f"Hero/{hero}/Body", "body", f"Hero/{hero}/body")
        self.clothes(f"Hero/{hero}/hair", hero, ["hair " + hero], {})
        self.armour(hero, PLAIN, ["tunic"], ["pants"], {})
        for look in looks:
            for rarity, grade in enumerate(RARITIES, 1):
                self.set(hero, count(look["look"]) * 10 + rarity, look, grade)
        # The hero selection asks for set 1.
        self.set(hero, 1, looks[0], RARITIES[0])

    def set(self, hero, number, look, grade):
        shoulders = "shoulder " + look["armour"]
        if grade == "COMMON":
            shoulders = self.left_alone(shoulders)
        body = ["tunic", "body " + grade, shoulders, "sign " + look["armour"]]
        pants = ["pants", "pants " + grade, "skirt " + look["armour"]]
        known = self.shapes.layers
        self.armour(hero, number, [name for name in body if name in known], [name for name in pants if name in known],
                    self.shapes.colours[grade])

    def left_alone(self, layer):
        """The same layer without what lies on the right side or the trunk."""
        left = [(part | {"mirrored": False}, colour) for part, colour in self.shapes.layers[layer]
                if part["bone"] == "LeftArm"]
        self.shapes.layers["left " + layer] = left
        return "left " + layer


def write_all(sources, out):
    figures = Figures(Shapes(Path(sources) / "tools/figures.shapes"), Path(out))
    for name, solids in figures.shapes.weapons.items():
        figures.weapon(name, solids)
    looks = Table(Path(sources) / LOOKS)
    for hero in HEROES:
        figures.hero(hero, [look for look in looks if look["hero"] == hero])


def figure(hero, armour, weapon, place):
    return {"name": f"{hero} {armour}", "use": "Hero/Figure", "place": {"at": place, "turn": [0, 165, 0]}, "set": {
        "Korvath.Baking.KorvathMeshCombiner": {"bodyPartsFolder": hero, "armorSet": armour},
        "Client.Animation.HeroWeaponKeeper": {"selected": weapon},
        "Model#Runtime.Animator": {"controller": "HeroMenu"}}}


def weapons_in_hand(sources):
    """For each hero the places of his weapons in the hand of Hero/Figure."""
    keeper = json.loads((sources / "assets/Hero/Figure.json").read_text(encoding="utf-8"))["parts"][0]
    hand = [path.rpartition("/")[2].upper() for path in keeper["weapons"]]
    places = {hero: [] for hero in HEROES}
    for row in Table(sources / "assets/design/weapons.tsv"):
        model = row["family"].replace("_", "")
        if model not in hand:
            row["family"].refuse("a weapon in the hand of assets/Hero/Figure.json")
        places[HEROES[count(row["hero"]) - 1]].append(hand.index(model))
    return places


def last_built(sources):
    """The program, but not the sanitized one, which fails over what the graphics driver leaks."""
    built = set(sources.glob("build/*/korvath")) - {sources / "build/sanitize/korvath"}
    return max(built, key=lambda file: file.stat().st_mtime) if built else sys.exit("Build the game first.")


def sheet(picture):
    """A row for each look, six rarities across, each with all weapons of the hero."""
    sources = Path(__file__).parent.parent
    weapons = weapons_in_hand(sources)
    most = max(map(len, weapons.values()))
    looks = list(Table(sources / LOOKS))
    objects = [
        {"name": "Camera", "tag": "MainCamera", "place": {"at": [0, 12, -60], "turn": [12, 0, 0]},
         "parts": [{"type": "Runtime.Camera", "orthographicSize": 1.325 * len(looks)}]},
        {"name": "Sun", "place": {"turn": [48, 40, 0]}, "parts": [{"type": "Runtime.Light", "color": [1, 0.9, 0.74, 1]}]}]
    for row, look in enumerate(looks):
        height = ((len(looks) - 1) / 2 - row) * 2.6 - 1.1
        for rarity in range(len(RARITIES)):
            for number, weapon in enumerate(weapons[look["hero"]]):
                armour = count(look["look"]) * 10 + rarity + 1
                column = rarity * most + number - (len(RARITIES) * most - 1) / 2
                objects.append(figure(look["hero"], armour, weapon, [column * 1.5 + (rarity - 2.5) * 0.5, height, 0]))
    with tempfile.NamedTemporaryFile("w", suffix=".json") as scene:
        json.dump({"objects": objects}, scene)
        scene.flush()
        program = last_built(sources)
        size = f"{950 * most + 350}x{275 * len(looks)}"
        subprocess.run([program, "--scene", scene.name, "--screenshot", picture, "--after", "0.1", "--size", size], check=True)


if __name__ == "__main__":
    if len(sys.argv) != 3:
        sys.exit(__doc__)
    if sys.argv[1] == "sheet":
        sheet(sys.argv[2])
    else:
        write_all(*sys.argv[1:])
