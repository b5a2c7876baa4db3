#!/usr/bin/env python3
"""Writes the game's worksheets and its texts from the short tables in assets/design and assets/terms.

    sheets.py ASSETS OUT

A worksheet is OUT/Data/Generated/Configs/<Sheet>Config.xml, one element a row and one a field. A field that a row leaves
out keeps the value that its record begins with. The texts go to OUT/terms.tsv.
"""
import json
import math
import re
import sys
from pathlib import Path
from xml.sax.saxutils import escape

from tables import Table, count, number


def whole(value):
    return math.floor(value + 0.5)


def tenths(value):
    """Cards show numbers as they are: 2.5 x 1.15 would read 2.875."""
    return f"{whole(value * 10) / 10:g}"


def words(name):
    """BULL_RING reads BullRing in the names of texts."""
    return "".join(part.capitalize() for part in name.split("_"))


class Design:
    def __init__(self, folder):
        self.folder = folder
        self.rules = self.table("rules").by("name")
        self.rarities = list(self.table("rarities"))
        self.chapters = list(self.table("chapters"))
        self.scrolls = self.table("scrolls").by("category")

    def table(self, name, optional=0):
        return Table(self.folder / f"{name}.tsv", optional)

    def rule(self, name, read=number):
        return read(self.rules[name]["value"])

    def curve(self, name, length=None):
        row = self.table("levels").by("curve")[name]
        first, step, rise = (number(row[column]) for column in ("first", "step", "rise"))
        power, unit = number(row["power"], 0), count(row["round"])
        return [whole((first + step * k + rise * k**power) / unit) * unit for k in range(length or count(row["count"]))]

    # Items

    def items(self, table, category, powers=(), bonuses=(), whole_bonuses=(), plain=(), levelled=None):
        """The six rarities of every family: powers grow with power, bonuses with bonus, plain columns stay."""
        for family in self.table(table):
            for step, rarity in enumerate(self.rarities):
                suffix = f"_{rarity['rarity']}" if step else ""
                row = {
                    "id": number(family["id"]) + step,
                    "currencyTypeKey": family["family"] + suffix,
                    "family": family["family"],
                    "heroId": number(family.get("hero", 0)),
                    "iconKey": family["family"],
                    "nameKey": words(family["family"]) + "Name",
                    "descriptionKey": words(family["family"]) + "Desc",
                    "inventoryTypeKey": family.get("slot", category),
                    "rarityKey": rarity["rarity"],
                    "resourceToUpgradeKey": self.scrolls[category]["scroll"],
                }
                power, bonus = number(rarity["power"]), number(rarity["bonus"])
                row |= {c: whole(number(family[c]) * power) for c in powers}
                row |= {c: tenths(number(family[c]) * bonus) for c in bonuses}
                row |= {c: whole(number(family[c]) * bonus) for c in whole_bonuses}
                row |= {c: number(family[c]) for c in plain}
                if levelled:
                    field, source = levelled
                    row[field] = max(1, whole(number(family[source]) * power * self.rule("levelPower")))
                yield family, row

    def Currencies(self):
        for row in self.table("scrolls"):
            name = row["scroll"]
            yield {"id": count(row["id"]), "currencyTypeKey": name, "category": "SCROLL", "iconKey": name,
                   "nameKey": words(name) + "Name", "descriptionKey": words(name) + "Desc"}

    def Armor(self):
        percents = ("projectilesProtection", "collisionsProtection", "damageProtection", "healBonus", "dodgeBonus")
        for family, row in self.items("armor", "ARMOR", powers=["maxHp"], bonuses=percents):
            grade = 1 + row["id"] - number(family["id"])
            yield row | {"armorSetId": number(family["look"]) * 10 + grade}

    def Weapons(self):
        same = ("damageModifier", "attackSpeed", "knockBack", "headshotChance", "armorDebuff")
        for _, row in self.items("weapons", "WEAPON", powers=["attack"], bonuses=["critDamage"], plain=same,
                                 levelled=("attackPerLevel", "attack")):
            yield row

    def Rings(self):
        points = ("damageGroundBonus", "damageMeleeBonus", "damageAirBonus", "damageRangedBonus")
        percents = ("hpBonus", "obtainedCoinsBonus", "critBonus", "attackSpeed", "dodgeBonus")
        for _, row in self.items("rings", "RING", powers=points, bonuses=percents):
            yield row

    def Amulets(self):
        percents = ("sphereDamageBonus", "heartChanceBonus", "bossDamageBonus", "bossDamageReduction")
        for family, row in self.items("amulets", "AMULET", powers=["elementalDamage"], whole_bonuses=percents,
                                      levelled=("elementalDamagePerLevel", "elementalDamage")):
            yield row | {"abilityDescriptionKey": words(family["family"]) + "Ability"}

    def Pets(self):
        for _, row in self.items("pets", "PET", powers=["attack"], bonuses=["critDamage"],
                                 plain=("damageModifier", "attackSpeed", "knockBack"),
                                 levelled=("attackPerLevel", "attack")):
            yield row

    def ItemProperties(self):
        # Amulets have such figures of their own, too, and these bear the usual name.
        names = {"BossDamage": "MoreBossDamage", "BossDamageResist": "MoreBossDamageResist"}
        for id, row in enumerate(self.table("item_properties"), 1):
            ranges = {}
            for rarity in self.rarities[2:]:
                if row["low"]:
                    factor = number(rarity["bonus"]) / number(self.rarities[2]["bonus"], 0.1)
                    low, high = (whole(number(row[c]) * factor) for c in ("low", "high"))
                    ranges[rarity["rarity"].lower() + "Range"] = f"{low}-{high}"
            name = names.get(row["property"], row["property"] + "PropDesc")
            yield {"id": id, "name": row["property"], "descriptionKey": name,
                   "targetItemSlot": row["slots"], "targetItemHeroId": row["hero"], **ranges, "group": row["group"]}

    def ItemPropertiesPrice(self):
        for row in self.rarities:
            yield {"rarity": row["rarity"], "propertiesCount": number(row["properties"]),
                   "rerollPriceBase": number(row["rerollPrice"]), "rerollPriceMultiplier": number(row["rerollGrowth"])}

    def Disassembling(self):
        for row in self.rarities:
            yield {"RarityKey": row["rarity"], "Coins": number(row["coins"]), "Scrolls": number(row["scrolls"])}

    # Levels, talents, abilities, heroes

    def LevelExp(self):
        experience = self.curve("profileExperience")
        awards = list(self.table("level_awards"))
        for level, needed in enumerate(experience, 1):
            reached = level + 1
            text = [f"{a['award']}:{whole(number(a['amount']) + number(a['growth']) * reached)}"
                    for a in awards if reached % count(a["every"]) == 0]
            last = level == len(experience)
            yield {"level": level, "experience": 0 if last else needed, "awardStr": "" if last else ";".join(text)}

    def AdventureLevelExp(self):
        for level, needed in enumerate(self.curve("runExperience"), 1):
            yield {"level": level, "experience": needed}

    def EquipmentLevels(self):
        costs = zip(self.curve("upgradeCoins"), self.curve("upgradeScrolls"))
        for level, (coins, scrolls) in enumerate(costs, 1):
            yield {"level": level, "coins": coins, "scrolls": scrolls}

    def Talents(self):
        for id, row in enumerate(self.table("talents"), 1):
            name = words(row["talent"])
            yield {"id": id, "name": row["talent"], "nameKey": f"Talent{name}", "descriptionKey": f"Talent{name}Desc",
                   "levelUpgradesParams": row["levels"]}

    def TalentLevels(self):
        count = sum(len(row["levels"].split(",")) for row in self.table("talents"))
        last_level = len(self.curve("profileExperience"))
        for level, price in enumerate(self.curve("talentPrice", count), 1):
            yield {"level": level, "price": price, "levelCap": 1 + (level - 1) * (last_level - 5) // count}

    def Abilities(self):
        for id, row in enumerate(self.table("abilities"), 1):
            name = row["ability"]
            yield {"id": id, "name": name, "nameKey": f"Ability{name}", "descriptionKey": f"Ability{name}Desc",
                   "unlockChapter": number(row["chapter"]), "requiredNPC": row["only"], "allowedForNPC": row["also"],
                   "prerequisite": row["needs"], "maxLevel": number(row["times"]), "valueStr": row["value"],
                   "heroIdsStr": row["hero"], "tier": row["top"]}

    def Heroes(self):
        weapons = self.table("weapons").by("family")
        for row in self.table("heroes"):
            sounds = [sound.split() for sound in row["sounds"].split(",")]
            if any(len(pair) != 2 for pair in sounds):
                row["sounds"].refuse("pairs of an event and its sound, with commas between them")
            yield {"attackType": row["attackType"], "id": count(row["id"]), "name": row["name"],
                   "nameKey": f"HeroName{row['id']}", "descriptionKey": f"HeroDescription{row['id']}",
                   "template": row["template"], "startWeaponId": weapons[row["weapon"]]["id"],
                   "unarmedWeaponId": count(row["unarmed"]), "passiveSkillId": number(row["passive"]),
                   "soundsJson": json.dumps(dict(sounds))}

    # Chapters

    def enemy_curve(self, chapter, column, more=0):
        """Starts at the chapter's own strength and rises by a share of it every few stages."""
        initial = number(chapter[column]) + more
        growth = whole(self.rule(column + "Step") * (100 + initial) / 100)
        stages = range(self.rule("chapterStep", count), count(chapter["stages"]), self.rule("chapterStep", count))
        return f'{{"initial": {initial}, "growth": {growth}, "growthLevels": "{",".join(map(str, stages))}"}}'

    def Scenes(self):
        yield {"id": 1, "sceneName": "MainMenu", "chapterNumber": 0, "ambientPlaylist": "MainTheme"}
        for row in self.chapters:
            chapter = number(row["chapter"])
            yield {
                "id": chapter + 1, "sceneName": row["scene"], "cinematicSceneName": row["scene"],
                "chapterNumber": chapter, "expBonus": number(row["expBonus"]),
                "finishRatio": 100 * chapter // len(self.chapters), "stages": row["stages"],
                "coinsPerMinute": number(row["coinsPerMinute"]), "timeRewardBonusAllowed": "true",
                "nameKey": f"ChapterName{chapter}", "ambientPlaylist": row["playlist"],
                "enemyHpSettings": self.enemy_curve(row, "hp"),
                "enemyDamageSettings": self.enemy_curve(row, "damage"),
                "enemyAttackSpeedSettings": self.enemy_curve(row, "attackSpeed"),
                "enemyMissileSpeedSettings": self.enemy_curve(row, "missileSpeed"),
                "coinDropSettings": self.enemy_curve(row, "coin"),
                "coinDropSettingsBGroup": self.enemy_curve(row, "coin", self.rule("boostedCoins")),
            }

    def SandboxSettings(self):
        for row in self.table("sandbox"):
            deltas = {f"enemyInitial{delta[0].upper()}{delta[1:]}Delta": number(row[delta])
                      for delta in ("hp", "damage", "attackSpeed", "missileSpeed")}
            yield {"chapter": count(row["chapter"]), "sinceStageProgress": number(row["stage"]), **deltas}

    def StageRewards(self):
        milestones = self.table("milestones").by("stage")
        for row in self.chapters:
            chapter, last = count(row["chapter"]), count(row["stages"])
            for stage in (*range(5, last, 5), last):
                reward = milestones["last" if stage == last else "5"]
                credits = whole(number(reward["credits"]) + number(reward["growth"]) * (chapter - 1))
                yield {"id": chapter * 100 + stage, "chapter": chapter, "stage": stage, "credits": credits,
                       "energy": number(reward["energy"]), "bonusesStr": reward["bonuses"]}

    def FortuneWheels(self):
        sectors = {}
        for row in self.table("wheels"):
            sector = sectors[row["wheel"]] = sectors.get(row["wheel"], 0) + 1
            yield {"type": row["wheel"], "sector": sector, "rewardType": row["reward"], "value": number(row["value"]),
                   "relativeValue": number(row["relative"]), "extraParam": row["character"],
                   "valueChapterStep": number(row["perChapter"]), "rarityTextColor": row["colour"], "iconKey": row["icon"]}

    # Loot

    def PossibleDrop(self):
        for row in self.table("drops"):
            yield {"dropKey": row["name"], "dropString": row["items"]}

    @staticmethod
    def slot(amounts, items=None, more=0):
        if more:
            amounts = re.sub(r"(\d+)(?=[-:])", lambda m: str(int(m[1]) + more), amounts)
        return f"AmountChance:{amounts}" + (f";Keys:{items}" if items else "")

    def slots(self, row, more=0):
        return {
            "scrollDropSlotParams": self.slot(row["scrolls"], "scrolls", more),
            "equipDropSlotParams": self.slot(row["gear"], row["gearList"], more),
            "premiumEquipDropSlotParams": self.slot("2:1", row["bossList"], more),
            "rerollRuneSlotParams": self.slot(row["runes"], None, more),
            "finalBossDropSlotParams": self.slot(row["boss"], row["bossList"]),
        }

    def ChapterLoot(self):
        chapters = self.table("chapters").by("chapter")
        loot = list(self.table("loot"))
        for variant, more in enumerate((0, self.rule("boostedDrops"))):
            for row in loot:
                yield {"id": len(loot) * variant + number(row["chapter"]), "chapterNumber": row["chapter"],
                       "minPlayerLevel": 0, **self.slots(row, more),
                       "stageChanceParams": f"2-{chapters[row['chapter']]['stages']}:1", "variant": variant}

    def ChapterReplayLoot(self):
        """The first repeat of a chapter ends with three items of kinds that the hero wears, enough to fuse. They are never
        rare, so what the boss leaves otherwise turns up on the way."""
        for row in self.table("loot"):
            first = {"equipDropSlotParams": self.slot(row["gear"], row["bossList"]),
                     "finalBossDropSlotParams": self.slot("3:1", "matching")}
            yield {"id": row["chapter"], "chapterNumber": row["chapter"], "replayCount": 1, **self.slots(row) | first}

    def FastBattle(self):
        loot = self.table("loot").by("chapter")
        for row in self.chapters:
            run = self.rule("coinsPerStage") * number(row["stages"]) * (100 + number(row["coin"])) / 100
            energy = f"ENERGY:{self.rule('runEnergy')}"
            credits = f"CREDITS:{self.rule('fastBattleCredits')}"
            drops = loot[row["chapter"]]
            slots = self.slots(drops) | {"finalBossDropSlotParams": self.slot(drops["boss"], drops["quickList"])}
            del slots["premiumEquipDropSlotParams"]
            coins = whole(run * self.rule("fastBattleShare") / 1000) * 10
            yield {"chapter": row["chapter"], "price": f"FAST_BATTLE_TOKEN:1&{energy};{credits}&{energy}",
                   "minCoins": coins, "maxCoins": coins, **slots}

    # Shop and tests

    @staticmethod
    def products(row):
        """name.1-5 stands for five products."""
        key = re.fullmatch(r"(.+)\.(\d+)(?:-(\d+))?", row["key"]) or row["key"].refuse("name.1 or name.1-5")
        name, first, last = key.groups()
        for n in range(int(first), int(last or first) + 1):
            fill = lambda text: re.sub(r"\{(\d*)n\}", lambda m: str(int(m[1] or 1) * n), text)
            yield name, n, fill(row["gives"]), fill(row["price"])

    def Payments(self):
        id = 0
        for row in self.table("payments", optional=2):
            server = "; ".join(f"{column.upper()}:{row[column]}" for column in ("rest", "sure") if row[column])
            for name, code, gives, price in self.products(row):
                id += 1
                yield {"id": id, "iconName": row["icon"], "nameKey": row["name"], "paymentTypeKey": row["type"],
                       "namePayment": name, "codePayment": code, "paymentParams": gives, "productType": row["shelf"],
                       "priceString": price, "isActive": "true", "compensationParams": server}

    def SpecialOffers(self):
        for id, row in enumerate(self.table("offers"), 1):
            yield {"id": id, "nameKey": row["name"], "paymentParams": row["gives"], "priceString": row["price"],
                   "isActive": "true", "paymentKey": row["key"], "value": row["rarity"]}

    def Merchants(self):
        for merchant in self.table("merchants").by("merchant"):
            yield {"type": merchant}

    def MerchantSlots(self):
        for row in self.table("merchants"):
            yield {"merchantType": row["merchant"], "slot": count(row["slot"]), "rarity": row["rarity"],
                   "slotWeight": count(row["weight"]), "unitPriceString": row["price"],
                   "countBase": count(row["amount"]), "countChapterStep": number(row["perChapter"])}

    def ABTests(self):
        for row in self.table("tests"):
            yield {"name": row["test"], "startDate": row["start"], "endDate": row["end"], "launcher": "Client",
                   "enrollRatio": number(row["ratio"]), "groupInfo": row["groups"], "enabled": "true"}


# In the order in which the game loads them; those without a function of their own have no rows.
SHEETS = {
    "Currencies": "CurrencyResource", "Scenes": "SceneResource", "LevelExp": "LevelExpResource",
    "AdventureLevelExp": "AdventureLevelExpResource", "Armor": "ArmorResource", "Weapons": "WeaponResource",
    "Rings": "RingResource", "Amulets": "AmuletResource", "Pets": "PetResource", "TalentLevels": "TalentLevelResource",
    "Talents": "TalentResource", "EquipmentLevels": "EquipmentLevelResource", "Abilities": "AbilityResource",
    "StageRewards": "StageRewardResource", "Payments": "PaymentResource", "SpecialOffers": "SpecialOfferResource",
    "ChapterLoot": "ChapterLootResource", "ChapterReplayLoot": "ChapterReplayLootResource",
    "FastBattle": "FastBattleResource", "PossibleDrop": "PossibleDropResource",
    "FortuneWheels": "FortuneWheelResource", "ABTests": "ABTestResource", "Heroes": "HeroResource",
    "Disassembling": "DisassemblingResource", "Merchants": "MerchantResource",
    "MerchantSlots": "MerchantSlotResource", "SandboxSettings": "SandboxSettingsResource",
    "AdjustableRewards": "AdjustableRewardResource", "ItemProperties": "ItemPropertyResource",
    "ItemPropertiesPrice": "ItemPropertiesPriceResource",
}


def worksheet(record, rows):
    lines = ['<?xml version="1.0" encoding="utf-8"?>', f"<ArrayOf{record}>"]
    for row in rows:
        fields = "".join(f"<{name}>{escape(str(value))}</{name}>" for name, value in row.items() if value != "")
        lines.append(f"  <{record}>{fields}</{record}>")
    return "\n".join(lines + [f"</ArrayOf{record}>", ""])


def texts(folder):
    """All tables of texts as one; they share their columns, and no term stands in two of them."""
    lines, places = [], {}
    for path in sorted(folder.glob("*.tsv")):
        table = Table(path)
        header = "\t".join(table.columns)
        if not lines:
            lines.append(header)
        if lines[0] != header:
            sys.exit(f"{path}: its first row must read {lines[0]!r}")
        for row in table:
            term = row["term"]
            if term in places:
                sys.exit(f"{path}: the term {term} already stands in {places[term]}")
            places[term] = path.name
            lines.append("\t".join(row.values()))
    return "\n".join(lines) + "\n"


def write(path, text):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(text, encoding="utf-8")


def main(assets, out):
    design = Design(assets / "design")
    for sheet, record in SHEETS.items():
        rows = getattr(design, sheet, tuple)()
        write(out / "Data/Generated/Configs" / f"{sheet}Config.xml", worksheet(record, rows))
    write(out / "terms.tsv", texts(assets / "terms"))


if __name__ == "__main__":
    if len(sys.argv) != 3:
        sys.exit(__doc__)
    main(Path(sys.argv[1]), Path(sys.argv[2]))
