#!/usr/bin/env python3
"""Shows how a change of the content feels to players: simulated ones play many runs. Build quillmere_balance first.

    tests/balance/balance.py check                      all figures that the game should keep to
    tests/balance/balance.py story [PLAYER...]          the whole story, spending the earnings on jetpacks, and after
                                                        "Begin anew" the second laboratory
    tests/balance/balance.py runs PLAYER MODE KIT...    single runs
    tests/balance/balance.py modes [MODE...]            what a minute of each mode brings to three players
    tests/balance/balance.py days                       what somebody owns who plays twenty minutes a day

PLAYER is careful, average or clumsy. MODE is the number of a laboratory from 1, endless, rush, or a game in
game_modes.json. KIT is JETPACK:HEALTH:ATTACK, with the jetpack's number from 1 and its upgrades from 0, and perhaps
:CARD or :POWERUP, which the run starts with. The content is read when a run starts, so changing numbers needs no build.

Tune with some seeds, and check with others (--seed).
"""
import argparse
import concurrent.futures
import json
import os
import pathlib
import subprocess
from statistics import mean, median

ROOT = pathlib.Path(__file__).resolve().parents[2]
PROGRAM = os.environ.get("BALANCE", ROOT / "build/release/tests/quillmere_balance")
PLAYERS = ["careful", "average", "clumsy"]
LABS = 4
MODES = ["story", "endless", "glove_storm", "rocket_rain", "hot_pipes", "rush",
         "hands_off", "too_fast", "big_burps", "no_gun", "rockets_only",
         "one_heart", "magnet_feet", "flask_party", "hot_floor", "all_at_once"]
OWNERS = {  # player, jetpack, health, attack, beaten laboratories
    "beginner": ("average", 1, 5, 5, 1),
    "story's end": ("average", 3, 8, 8, LABS),
    "owns all": ("careful", 5, 14, 14, LABS),
}
WANTED_RUNS = [(3, 5), (4, 7), (5, 8), (6, 10)]  # of the average player in each laboratory


def play(*arguments):
    output = subprocess.run([PROGRAM, *map(str, arguments)], stdout=subprocess.PIPE, stderr=subprocess.DEVNULL,
                            text=True, check=True).stdout
    return [json.loads(line) for line in output.splitlines() if line.startswith("{")]


def average(runs, key):
    return mean(run[key] for run in runs) if runs else 0


def share(runs, key):
    return f"{100 * average(runs, key):3.0f}%"


def start_stories(pool, options, players):
    seeds = range(options.seed, options.seed + options.count)
    return {player: [pool.submit(play, "story", player, seed) for seed in seeds] for player in players}


def get_parts(careers, lab, beginning=1):
    """The runs in a laboratory, of each career that got there."""
    parts = ([run for run in runs if (run["lab"], run["beginning"]) == (lab, beginning)] for runs in careers)
    return [part for part in parts if part]


def show_story(pool, options):
    print("player    lab    runs         minutes  arrives with    boss seconds  attacks  nothing bought  coins  gems")
    for player, jobs in start_stories(pool, options, options.players or PLAYERS).items():
        careers = [job.result() for job in jobs]
        for beginning, lab in [*((1, lab) for lab in range(1, LABS + 1)), (2, 2)]:
            parts = get_parts(careers, lab, beginning)
            runs = [run for part in parts for run in part]
            wins = [run for run in runs if run["won"]]
            counts = sorted(map(len, parts)) or [0]
            kit = " ".join(f"{average([part[0] for part in parts], key):4.1f}" for key in ("jetpack", "health", "attack"))
            print(f"{player:9} {lab}{' anew' if beginning > 1 else '     '}{mean(counts):4.1f} ({counts[0]}-{counts[-1]:<2})  "
                  f"{average(runs, 'seconds') * mean(counts) / 60:6.1f}   {kit}   {average(wins, 'fight'):9.0f}"
                  f"  {average(wins, 'attacks'):9.1f}  {100 * mean(not run['bought'] for run in runs) if runs else 0:11.0f}%"
                  f"  {average(runs, 'coins'):7.0f}  {average(runs, 'gems'):4.1f}")
        stories = [[run for run in runs if run["beginning"] == 1] for runs in careers]
        finished = sum(runs[-1]["lab"] == LABS and runs[-1]["won"] for runs in stories)
        print(f"{player:9} all   {mean(map(len, stories)):4.1f} runs, "
              f"{mean(sum(run['seconds'] for run in runs) / 60 for runs in stories):.0f} minutes, "
              f"{finished} of {len(stories)} finished, level {average([runs[-1] for runs in stories], 'level'):.0f}")


def show_runs(pool, options):
    def play_kit(kit):
        jetpack, health, attack, *helper = kit.split(":")
        return play("runs", options.player, options.seed, options.count, options.mode, jetpack, health, attack, LABS, *helper)

    print("kit                     minutes (least-most)  points  mini boss  boss  won   boss seconds  attacks  coins  bosses")
    for kit, runs in zip(options.kits, pool.map(play_kit, options.kits)):
        minutes = [run["seconds"] / 60 for run in runs]
        wins = [run for run in runs if run["won"]]
        print(f"{kit:22} {mean(minutes):7.1f} ({min(minutes):.1f}-{max(minutes):.1f})   {average(runs, 'points'):7.0f}"
              f"   {share(runs, 'miniboss')}     {share(runs, 'boss')}  {share(runs, 'won')}  {average(wins, 'fight'):8.0f}"
              f"  {average(wins, 'attacks'):9.1f}  {average(runs, 'coins'):6.0f}  {average(runs, 'bosses'):5.1f}")


def start_modes(pool, options, modes):
    jobs = {}
    for name, (player, *kit, labs) in OWNERS.items():
        for mode in modes:
            place = min(labs + 1, LABS) if mode == "story" else mode
            jobs[name, mode] = pool.submit(play, "runs", player, options.seed, options.count, place, *kit, labs)
    return jobs


def start_newcomers(pool, options):
    """Careers that fly endlessly, too, as soon as they can."""
    seeds = range(options.seed, options.seed + options.count)
    return [pool.submit(play, "story", "average", seed, "endless") for seed in seeds]


def get_rate(runs, key):
    return 60 * sum(run[key] for run in runs) / sum(run["seconds"] for run in runs)


def show_modes(pool, options):
    modes = ["story", *(mode for mode in options.modes or MODES if mode != "story")]
    stories = {}
    print("player       mode          minutes (least-most, half)  won   a minute: coins (story: 1)  experience     "
          "materials   score or bosses")
    for (name, mode), job in start_modes(pool, options, modes).items():
        runs = job.result()
        story = stories.setdefault(name, runs)
        minutes = [run["seconds"] / 60 for run in runs]
        rates = "  ".join(f"{get_rate(runs, key):8.0f} ({get_rate(runs, key) / get_rate(story, key):.1f})"
                          for key in ("coins", "xp"))
        print(f"{name:12} {mode:13} {mean(minutes):5.1f} ({min(minutes):.1f}-{max(minutes):.1f}, {median(minutes):.1f})"
              f"      {share(runs, 'won')}        {rates}  {get_rate(runs, 'materials'):9.1f}"
              f"   {average(runs, 'bosses' if mode == 'rush' else 'score'):8.0f}")


def show_days(pool, options):
    print("seed  owned after 10, 20 ... days")
    seeds = range(options.seed, options.seed + options.count)
    for seed, days in zip(seeds, pool.map(lambda seed: play("days", seed), seeds)):
        print(f"{seed:4}  " + "  ".join(f"{100 * day['owned']:.0f}%" for day in days[9::10]))


def start_recommended(pool, options):
    """Runs with what each laboratory asks for."""
    content = json.loads((ROOT / "content/json/labs.json").read_text())
    labs = {lab["id"]: lab for lab in content["labs"]}
    for number, lab in enumerate((labs[each["lab"]] for each in content["story_labs"]), 1):
        jetpack, upgrades = lab["required_jetpack"].removeprefix("jetpack_"), lab["required_jetpack_upgrades"]
        kit = jetpack, (upgrades + 1) // 2, upgrades // 2
        yield pool.submit(play, "runs", "average", options.seed, 4 * options.count, number, *kit, number - 1)


def count_new_levels(runs):
    """Flights that end with the wheel for a new level."""
    levels = [1, *(run["level"] for run in runs)]
    return sum(before < after for before, after in zip(levels, levels[1:]))


def check(pool, options):
    stories = start_stories(pool, options, ["average", "clumsy"])
    recommended = list(start_recommended(pool, options))
    newcomers = start_newcomers(pool, options)
    modes = start_modes(pool, options, MODES)
    days = [pool.submit(play, "days", seed) for seed in range(options.seed, options.seed + options.count)]

    def show(name, found, least, most, note=""):
        print(f"{name:68} {least:4} to {most:<4} {found:6.1f}{'' if least <= found <= most else ' !'}  {note}", flush=True)

    print(f"{'':70} wanted    found", flush=True)
    average_careers, clumsy_careers = ([job.result() for job in jobs] for jobs in stories.values())
    places = [(lab, 1, *wanted) for lab, wanted in enumerate(WANTED_RUNS, 1)] + [(2, 2, 3, 7)]
    for lab, beginning, least, most in places:
        place = f"in laboratory {lab}" + (" after a new beginning" if beginning > 1 else "")
        runs = mean(map(len, get_parts(average_careers, lab, beginning)))
        show(f"runs {place}", runs, least, most)
        clumsy_runs = mean(map(len, get_parts(clumsy_careers, lab, beginning)))
        show("  times as many for clumsy players", clumsy_runs / runs, 0, 2, f"{clumsy_runs:.1f}")
    show("new levels after the first ten flights", mean(count_new_levels(runs[:10]) for runs in average_careers), 3, 6)
    for lab, job in enumerate(recommended, 1):
        show(f"% of runs won with what laboratory {lab} asks for", 100 * average(job.result(), "won"), 50, 90)
    flights = [run for job in newcomers for run in job.result()]
    for key, name in ("coins", "coins"), ("xp", "experience"):
        endless, story = (get_rate([run for run in flights if run["mode"] == mode], key) for mode in ("endless", "story"))
        show(f"{name} that endless flights pay newcomers a minute, times the story's", endless / story, 0.6, 1.2)
    paid = {place: job.result() for place, job in modes.items()}
    for owner in OWNERS:
        for key, name in ("coins", "coins"), ("xp", "experience"):
            rates = {mode: get_rate(paid[owner, mode], key) for mode in MODES}
            story = rates.pop("story")
            best = max(rates, key=rates.get)
            show(f"most {name} that a mode pays a minute, times the story's ({owner})", rates[best] / story, 0, 1.5, best)
    show("% owned after sixty days of twenty minutes", 100 * mean(job.result()[-1]["owned"] for job in days), 65, 80)


parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
parser.add_argument("--jobs", type=int, default=2, help="runs at the same time")
parser.add_argument("--seed", type=int, default=1, help="the first seed; stories and days use those after it, too")
commands = parser.add_subparsers(dest="command", required=True)


def add_command(name, show, count, counted):
    command = commands.add_parser(name)
    command.add_argument("--count", type=int, default=count, help=counted)
    command.set_defaults(show=show)
    return command


add_command("check", check, 12, "stories of each player, runs of each mode")
add_command("story", show_story, 12, "stories of each player").add_argument("players", nargs="*", metavar="PLAYER")
runs = add_command("runs", show_runs, 20, "runs with each kit")
runs.add_argument("player", choices=PLAYERS)
runs.add_argument("mode")
runs.add_argument("kits", nargs="+", metavar="KIT")
add_command("modes", show_modes, 8, "runs of each mode").add_argument("modes", nargs="*", metavar="MODE")
add_command("days", show_days, 5, "players")
options = parser.parse_args()
with concurrent.futures.ThreadPoolExecutor(options.jobs) as pool:
    options.show(pool, options)
