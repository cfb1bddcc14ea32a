#!/usr/bin/env python3
"""Shows how a change of the content feels to players: simulated ones play many runs. Build quillmere_balance first.

    tests/balance/balance.py story [PLAYER...]          the whole story, spending the earnings on jetpacks
    tests/balance/balance.py runs PLAYER MODE KIT...    single runs
    tests/balance/balance.py modes [MODE...]            what a minute of each mode brings to three players

PLAYER is careful, average or clumsy. MODE is the number of a laboratory from 1, endless, rush, or a game in
game_modes.json. KIT is JETPACK:HEALTH:ATTACK, with the jetpack's number from 1 and its upgrades from 0, and perhaps
:CARD or :POWERUP, which the run starts with. The content is read when a run starts, so changing numbers needs no build.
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


def play(*arguments):
    output = subprocess.run([PROGRAM, *map(str, arguments)], stdout=subprocess.PIPE, stderr=subprocess.DEVNULL,
                            text=True, check=True).stdout
    return [json.loads(line) for line in output.splitlines() if line.startswith("{")]


def average(runs, key):
    return mean(run[key] for run in runs) if runs else 0


def share(runs, key):
    return f"{100 * average(runs, key):3.0f}%"


def show_story(pool, options):
    stories = {player: [pool.submit(play, "story", player, seed) for seed in range(1, options.count + 1)]
               for player in options.players or PLAYERS}
    print("player    lab  runs         minutes  arrives with    boss seconds  attacks  nothing bought  coins  gems")
    for player, jobs in stories.items():
        careers = [job.result() for job in jobs]
        for lab in range(1, LABS + 1):
            parts = [part for runs in careers if (part := [run for run in runs if run["lab"] == lab])]
            runs = [run for part in parts for run in part]
            wins = [run for run in runs if run["won"]]
            counts = sorted(map(len, parts)) or [0]
            kit = " ".join(f"{average([part[0] for part in parts], key):4.1f}" for key in ("jetpack", "health", "attack"))
            print(f"{player:9} {lab}   {mean(counts):4.1f} ({counts[0]}-{counts[-1]:<2})  "
                  f"{average(runs, 'seconds') * mean(counts) / 60:6.1f}   {kit}   {average(wins, 'fight'):9.0f}"
                  f"  {average(wins, 'attacks'):9.1f}  {100 * mean(not run['bought'] for run in runs) if runs else 0:11.0f}%"
                  f"  {average(runs, 'coins'):7.0f}  {average(runs, 'gems'):4.1f}")
        finished = sum(runs[-1]["lab"] == LABS and runs[-1]["won"] for runs in careers)
        print(f"{player:9} all {mean(map(len, careers)):4.1f} runs, "
              f"{mean(sum(run['seconds'] for run in runs) / 60 for runs in careers):.0f} minutes, "
              f"{finished} of {len(careers)} finished, level {average([runs[-1] for runs in careers], 'level'):.0f}")


def show_runs(pool, options):
    def play_kit(kit):
        jetpack, health, attack, *helper = kit.split(":")
        return play("runs", options.player, 1, options.count, options.mode, jetpack, health, attack, LABS, *helper)

    print("kit                     minutes (least-most)  points  mini boss  boss  won   boss seconds  attacks  coins  bosses")
    for kit, runs in zip(options.kits, pool.map(play_kit, options.kits)):
        minutes = [run["seconds"] / 60 for run in runs]
        wins = [run for run in runs if run["won"]]
        print(f"{kit:22} {mean(minutes):7.1f} ({min(minutes):.1f}-{max(minutes):.1f})   {average(runs, 'points'):7.0f}"
              f"   {share(runs, 'miniboss')}     {share(runs, 'boss')}  {share(runs, 'won')}  {average(wins, 'fight'):8.0f}"
              f"  {average(wins, 'attacks'):9.1f}  {average(runs, 'coins'):6.0f}  {average(runs, 'bosses'):5.1f}")


def show_modes(pool, options):
    jobs = {}
    for name, (player, *kit, labs) in OWNERS.items():
        for mode in options.modes or MODES:
            place = min(labs + 1, LABS) if mode == "story" else mode
            jobs[name, mode] = pool.submit(play, "runs", player, 1, options.count, place, *kit, labs)
    print("player       mode          minutes (least-most, half)  won   a minute: coins  experience  materials   score or bosses")
    for (name, mode), job in jobs.items():
        runs = job.result()
        minutes = [run["seconds"] / 60 for run in runs]
        rates = [sum(run[key] for run in runs) / sum(minutes) for key in ("coins", "xp", "materials")]
        print(f"{name:12} {mode:13} {mean(minutes):5.1f} ({min(minutes):.1f}-{max(minutes):.1f}, {median(minutes):.1f})"
              f"      {share(runs, 'won')}        {rates[0]:8.0f}  {rates[1]:10.0f}  {rates[2]:9.1f}"
              f"   {average(runs, 'bosses' if mode == 'rush' else 'score'):8.0f}")


parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
parser.add_argument("--jobs", type=int, default=2, help="runs at the same time")
commands = parser.add_subparsers(dest="command", required=True)
story = commands.add_parser("story")
story.add_argument("players", nargs="*", metavar="PLAYER")
story.add_argument("--count", type=int, default=12, help="stories for each player")
story.set_defaults(show=show_story)
runs = commands.add_parser("runs")
runs.add_argument("player", choices=PLAYERS)
runs.add_argument("mode")
runs.add_argument("kits", nargs="+", metavar="KIT")
runs.add_argument("--count", type=int, default=20, help="runs for each kit")
runs.set_defaults(show=show_runs)
modes = commands.add_parser("modes")
modes.add_argument("modes", nargs="*", metavar="MODE")
modes.add_argument("--count", type=int, default=8, help="runs of each mode")
modes.set_defaults(show=show_modes)
options = parser.parse_args()
with concurrent.futures.ThreadPoolExecutor(options.jobs) as pool:
    options.show(pool, options)
