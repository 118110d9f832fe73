#!/usr/bin/python3
"""Tells which words can stand in the content. All comes from the sources, where the comments say what each means:

    tools/words.py                  the names by which to ask
    tools/words.py LBEvents.JSON    the fields of a data file's records
    tools/words.py SMk_Spawn        those of a marker, a component, an element of a layout or any other class
    tools/words.py MissionCriteria  the words that a class knows
    tools/words.py enemypatrol      what the text of a brain can set in that action
    tools/words.py SPAWN            the commands of scripts that begin so
"""
import re
import subprocess
import sys
from difflib import get_close_matches
from fnmatch import fnmatch
from pathlib import Path

from describe import Header, read_tags, split_at_commas

PLAIN = {"std::string": "text", "bool": "true or false", "float": "number", "double": "number", "JsonValue": "anything"}


def read_sources():
    paths = subprocess.run(["git", "ls-files", "-co", "--exclude-standard", "*.h", "*.cpp"], check=True, capture_output=True, text=True)
    return {path: Path(path).read_text() for path in paths.stdout.split() if not path.startswith("tests/") and Path(path).exists()}


def find_all(pattern, sources):
    return [(path, match) for path, text in sources.items() for match in re.finditer(pattern, text, re.DOTALL)]


def clean(comment):
    return " ".join(re.sub(r"^\s*//[/<]*", "", line).strip() for line in comment.strip().splitlines())


def comment_before(lines, index):
    """The lines of /// or // directly above."""
    first = index
    while first and re.match(r"\s*//(?! ----)", lines[first - 1]):
        first -= 1
    return clean("\n".join(lines[first:index]))


def comment_at(lines, index):
    """That behind the declaration, which may go on below it, or else that above."""
    if "//" not in lines[index]:
        return comment_before(lines, index)
    comment = lines[index][lines[index].index("//"):]
    while index + 1 < len(lines) and re.match(r"\s{20,}//(?!/)", lines[index + 1]):
        index += 1
        comment += "\n" + lines[index]
    return clean(comment)


def comment_at_getter(lines, field):
    getter = re.compile(rf"\s*CALLABLE .*\b(Get|Is)?{field[0].upper()}{field[1:]}\(\)")
    return next((comment_before(lines, index) for index, line in enumerate(lines) if getter.match(line)), "")


class Words:
    def __init__(self):
        self.sources = read_sources()
        self.classes = {match[1]: path for path, match in find_all(r"\n *REFLECTED(?:_OBJECT)?\((\w+)\)", self.sources)}
        self.enumerations = {match[1]: (path, match) for path, match in find_all(r"\n *enum (?:class )?(\w+)[^;{]*\{(.*?)\}", self.sources)}
        self.files = {match[2]: match[1] for _, match in find_all(r'<(?:\w+::)*(\w+)(?:, [\w:]+)?>[^;{}"]*"(\w+\.JSON)"', self.sources)
                      if match[1] in self.classes}
        self.files |= {match[2]: match[1] for _, match in find_all(r'^// (\w+)\.h: [^\n]*"(\w+….JSON)"', self.sources)}
        self.lists = {match[1]: (path, match[0]) for path, match in
                      find_all(r'\nstruct (\w+) \{(?:(?!\n\}).)*?constexpr std::string_view \w+ = "(?:(?!\n\}).)*', self.sources)}
        self.actions = {match[2]: match[1] for _, match in find_all(r'AIActionRegistration<(\w+)>\s+\w+\("(\w+)"\)', self.sources)}
        self.commands = {match[2]: (path, match[1], match[3]) for path, match in
                         find_all(r'(?m)^const MessagerKeyword<([\w:]+)>\s*\w+\(\s*"(\w+)"(.*?)\);\n(?=\n|const|\}|//)', self.sources)}

    def describe_type(self, text):
        text = re.sub(r"\b(KEY|MARKED)\(.*?\)|\b(STORED|mutable|const)\b|\s\w+,\s*$", "", text).strip()
        if inner := re.fullmatch(r"(?:std::)?(vector|optional|array|shared_ptr|Ref|Set|Map)<(.*)>", text):
            kinds = [self.describe_type(part) for part in split_at_commas(inner[2])]
            shown = {"Map": "{1} by name", "Ref": "path or name of {0}", "optional": "{0}", "shared_ptr": "{0}"}
            return shown.get(inner[1], "list of {0}").format(*kinds, "")
        name = text.split("::")[-1]
        if name in self.enumerations:
            values = re.sub(r"//.*", "", self.enumerations[name][1][2])
            return " | ".join(re.findall(r"(?:^|,|\n)\s*([A-Za-z]\w*)(?=\s*(?:=|,|$|\n))", values))
        return PLAIN.get(text, "whole number" if re.match(r"(std::)?u?int", text) else name)

    def print_class(self, name, only_public=False):
        path = self.classes[name]
        header = Header(path, read_tags([path])[path])
        described = next(tag for tag in header.reflected if tag["name"] == name)
        lines = self.sources[path].splitlines()
        base = split_at_commas(described.get("inherits", ""))[:1]
        if base and base[0].split("::")[-1] in self.classes:
            self.print_class(base[0].split("::")[-1], only_public)
        print(f"\n{name} ({path}): {comment_before(lines, described['line'] - 1)}")
        section = ""
        methods = [tag["line"] for tag in header.tags if tag["kind"] in ("function", "prototype")]
        for tag in header.tags:
            if tag.get("scope") != described["path_name"] or tag["kind"] != "member" or "static" in tag.get("properties", ""):
                continue
            text = header.declaration(tag)
            access = tag.get("access", "public")
            is_private = access == "private" or (only_public and access == "protected")
            is_hidden = is_private and (only_public or described["is_object"]) and not re.search(r"\b(KEY|STORED)\b", text)
            if "TRANSIENT" in text or is_hidden:
                continue
            after = max([described["line"], *(line for line in methods if line < tag["line"])])
            above = [line.strip() for line in lines[after:tag["line"]] if re.match(r"\s*// ", line)]
            if above and above[-1] != section:
                section = above[-1]
                print(f"  {section[3:]}")
            key = re.search(r'\bKEY\("(.*?)"\)', text)
            kind = self.describe_type(re.split(rf"\b{tag['name']}\b(?=\s*([=;,{{[]|$))", text)[0])
            preset = re.search(rf"\b{tag['name']} = (?:\w+::)*([^;]*);", text)
            comment = comment_at(lines, tag["line"] - 1)
            if comment in ("", section[3:]):
                comment = comment_at_getter(lines, tag["name"])
            kind += f", {preset[1]} without it" if preset else ""
            print(f"  {key[1] if key else tag['name']}: {kind}. {comment}".rstrip(". ") + ".")

    def find_class(self, name):
        """Of a data file, or of that name."""
        return next((record for file, record in self.files.items() if fnmatch(name, file.replace("…", "*"))), name)

    def print_list(self, name):
        path, text = self.lists[name]
        print(f"\n{name} ({path}):")
        lines, comment = text.splitlines(), ""
        for index, line in enumerate(lines):
            if line.strip().startswith("// ---- "):
                print(f"  {line.strip()[3:]}")
            comment = comment_at(lines, index) or (comment if line.startswith(" " * 8) else "")
            for word in re.findall(r' \w+ = "(\w+)"', line):
                print(f"  {word}  {comment}".rstrip())

    def print_commands(self, keyword):
        path, action, table = self.commands[keyword]
        if alias := re.search(rf"using {action} = (\w+);", self.sources[path]):
            action = alias[1]
        text = self.sources[self.classes[action]]
        own = re.search(rf"\nclass {action}\b.*?\n\}};", text, re.DOTALL)
        purpose = comment_before(text.splitlines(), text[:own.start() + 1].count("\n"))
        print(f"\n{keyword} ({path}): {purpose} As all keywords, it also has AWAKE, SLEEP and INITSLEEP: the marker becomes active or "
              "inactive, with the last one while the level is built.")
        methods, entries = own[0].splitlines(), table.splitlines()
        for name, method in (("", "Command_Default"), ("_INIT", "Command_Init")):
            for index, line in enumerate(methods):
                if re.match(rf"    void {method}\(", line):
                    print(f"  {keyword}{name}  {comment_before(methods, index)}".rstrip())
        for index, line in enumerate(entries):
            if name := re.match(r'\s*\{"([\w@]+)",', line):
                print(f"  {keyword}_{name[1]}  {comment_before(entries, index)}".rstrip())

    def print_names(self):
        print(__doc__.strip())
        for title, names in (("Data files", self.files), ("Markers", (each for each in self.classes if each.startswith("SMk_"))),
                             ("Words of missions", (each for each in self.lists if each.startswith("Mission"))),
                             ("Actions of brains", self.actions), ("Commands of scripts", self.commands)):
            print(f"\n{title}: {', '.join(sorted(names))}")


def main(names):
    words = Words()
    if not names:
        words.print_names()
    for name in names:
        if name in words.commands:
            words.print_commands(name)
        elif name in words.actions:
            words.print_class(words.actions[name], only_public=True)
        elif words.find_class(name) in words.classes:
            words.print_class(words.find_class(name))
        elif name in words.lists:
            words.print_list(name)
        else:
            known = [*words.commands, *words.actions, *words.files, *words.classes, *words.lists]
            sys.exit(f"Nothing is called {name}. Near it: {', '.join(get_close_matches(name, known)) or 'nothing'}")


if __name__ == "__main__":
    main(sys.argv[1:])
