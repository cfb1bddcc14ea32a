#!/usr/bin/env python3
"""Writes content/languages/*.dat, which match the player's language with the game's.

The data is public: the IANA subtag registry and Unicode's CLDR, from two packages of the npm registry. Run this only
to update to newer versions:

    npm pack language-subtag-registry cldr-core@40 && for f in *.tgz; do tar xzf $f -C $(mktemp -d -p .); done
    tools/make_language_data.py FOLDER_WITH_BOTH content/languages
"""
import json
import pathlib
import struct
import sys

source, target = map(pathlib.Path, sys.argv[1:])


def read(name):
    return json.loads(next(source.rglob(name)).read_text())


class Pool:
    """Texts in a row, each of them only once"""

    def __init__(self):
        self.data, self.places = b"", {}

    def add(self, text):
        if text not in self.places:
            self.places[text] = len(self.data)
            self.data += text.encode() + b"\0"
        return self.places[text]


def write_likely_subtags():
    supplemental = read("likelySubtags.json")["supplemental"]["likelySubtags"]
    pool, records = Pool(), []
    for key, value in sorted(supplemental.items(), key=lambda item: item[0].replace("-", "_").lower()):
        if len(key.split("-")[0]) > 3 or key.startswith("und-") and len(key.split("-")[1]) != 4 or key == "und":
            continue
        records.append(struct.pack("<HH", pool.add(key.replace("-", "_")), pool.add(value.replace("-", "\0"))))
    target.joinpath("likelysubtags.dat").write_bytes(
        b"LSt\1" + struct.pack("<H", len(records)) + b"".join(records) + pool.data)


def write_regions():
    groups = read("territoryContainment.json")["supplemental"]["territoryContainment"]
    numbers = {code: int(entry["_numeric"]) for code, entry in
               read("codeMappings.json")["supplemental"]["codeMappings"].items() if "_numeric" in entry}

    def number(code):
        return int(code) if code.isdigit() else numbers.get(code)

    parents = {}
    for group, entry in groups.items():
        if group.isdigit():     # no unions such as the EU, and no deprecated groups
            for member in entry["_contains"]:
                if number(member) is not None:
                    parents.setdefault(number(member), []).append(int(group))

    letters = sorted((code, value) for code, value in numbers.items() if len(code) == 2)
    containment, several = [], []
    for code, above in sorted(parents.items()):
        if len(above) == 1:
            containment.append((code, 0xFFFF, above[0]))
        else:
            containment.append((code, len(several), len(several) + len(above)))
            several += above
    target.joinpath("m49lookup.dat").write_bytes(
        struct.pack("<IHH", 0x01020304, 1, 0)
        + struct.pack("<H", len(letters)) + b"".join(c.encode() + struct.pack("<H", n) for c, n in letters)
        + struct.pack("<H", len(containment)) + b"".join(struct.pack("<HHH", *c) for c in containment)
        + struct.pack("<H", len(several)) + b"".join(struct.pack("<H", n) for n in several))


def write_registry():
    """Writes only the entries with a preferred name; the game looks up no others."""
    pool, types, entries, fields, values = Pool(), [], [], [], []
    registry = [entry for entry in read("registry.json") if "Preferred-Value" in entry]
    for kind in ("language", "extlang", "script", "region", "variant", "grandfathered", "redundant"):
        first = len(entries)
        for entry in (entry for entry in registry if entry["Type"] == kind):
            first_field = len(fields)
            for name in ("Subtag", "Tag", "Prefix", "Preferred-Value"):
                value = entry.get(name)
                if isinstance(value, list):
                    fields.append((pool.add(name.lower()), len(values), len(values) + len(value)))
                    values += map(pool.add, value)
                elif value is not None:
                    fields.append((pool.add(name.lower()), 0xFFFF, pool.add(value)))
            entries.append((first_field, len(fields)))
        types.append((pool.add(kind), first, len(entries)))

    def section(records):
        return struct.pack("<H", len(records)) + b"".join(struct.pack(f"<{len(r)}H", *r) for r in records)

    target.joinpath("language-subtag-registry.dat").write_bytes(
        struct.pack("<III", 0x01020304, 0, 12) + section(types) + section(entries) + section(fields)
        + section([(v,) for v in values]) + struct.pack("<H", len(pool.data)) + pool.data)


write_likely_subtags()
write_regions()
write_registry()
