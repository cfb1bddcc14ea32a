/*
 * Feeds short command scripts to a GameCommandRunner and compares what comes out with an expected
 * list of lines. Start() wraps the JSON commands in a record, starts it and redirects the log, so
 * that calls to the run and log messages land in the same list, notes, in the order they happen.
 * The tests then call Update() themselves, one frame of a sixtieth of a second at a time. A run
 * takes part only where a test creates a NotedRun.
 */
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefWave.h"
#include "game/gameplay/world/RunControl.h"
#include "game/screens/scripts/GameCommandRunner.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/TestGame.h"

#include <gmock/gmock.h>

using namespace Tavrel;
using testing::ElementsAre;

namespace
{
std::vector<std::string> notes; // all calls to the run, and the lines in the log

// A run that takes a while to start.
class NotedRun final : public RunControl
{
public:
    void StartRun(const RunRequest& request) override
    {
        framesUntilStart = 5;
        Note("start in {0}", request.lab ? request.lab->GetId() : AsciiString("any laboratory"));
    }
    bool IsStarting() const override { return framesUntilStart > 0; }
    bool IsRunning() const override { return isRunning; }
    void End(DefAppCommand::EndReason reason) override
    {
        // Only isRunning has to go back, because framesUntilStart is already 0 once the run has
        // begun.
        isRunning = false;
        Note("end {0}", int(reason));
    }
    void QueueWave(const DefWave& wave, WavesType section, bool replacesOthers) override
    {
        Note("wave {0}, {1}, {2}", wave.GetId(), int(section), int(replacesOthers));
    }
    void ResetWaves() override { Note("waves anew"); }
    void SetKudosIgnored(bool areIgnored) override { Note("kudos ignored {0}", int(areIgnored)); }
    void SetShootMode(DefAppCommand::ShootMode mode) override { Note("shoot {0}", int(mode)); }
    void SetHeroVelocity(float velocity) override { Note("velocity {0}", velocity); }
    void ForceUpgrades(const std::array<DefRef<DefUpgrade>, 3>&) override { Note("upgrades"); }

    // StartRun() sets the count to 5, so four calls leave it at 4, 3, 2 and 1, and the fifth makes
    // it 0 and sets isRunning. After that the first comparison fails, so the count stays at 0 and
    // a run that was ended doesn't come back.
    void PassFrame() { isRunning |= framesUntilStart > 0 && --framesUntilStart == 0; }

private:
    template <typename... Arguments>
    static void Note(const char* text, const Arguments&... arguments)
    {
        notes.emplace_back(Format(text, arguments...).View());
    }

    int framesUntilStart = 0;
    bool isRunning = false;
};

class RunCommands : public testing::Test
{
protected:
    // The list outlives the fixture, so lines of an earlier test would otherwise count as results
    // of this one.
    RunCommands() { notes.clear(); }
    ~RunCommands() override { SetLogSink(former); }

    void Start(const char* commands) // {0} is replaced with a wave, {1} with a laboratory
    {
        const AsciiString wave = GetDefs<DefWave>().FindById("boilers_2")->GetGuid().ToString();
        const AsciiString lab = GetDefs<DefLab>().FindById("glass_garden")->GetGuid().ToString();
        // The inner Format must come first: it puts the GUIDs into the commands, and the outer one
        // then puts the commands into the record. The other braces of the JSON are left as they
        // are.
        AddRecords("command_seqs",
                   Format(R"({"command_seqs": [{"id": "script", "commands": [{0}]}]})", Format(commands, wave, lab)));
        // The log is redirected only after the record was added, so nothing logged before gets
        // into notes. The former sink is kept for the destructor.
        former = SetLogSink([](std::string_view line) { notes.emplace_back(line); });
        runner.Start(*GetDefs<DefAppCommandSeq>().FindById("script"), nullptr);
    }

    const std::unique_ptr<GameContent> content = LoadProjectContent();
    GameCommandRunner runner;
    LogSink former = nullptr;
};
}

TEST_F(RunCommands, SteerARunFromItsStartToItsEnd)
{
    Start(R"({"type": "start_run", "lab": "{1}"},
             {"type": "queue_wave", "wave": "{0}", "section_type": "coins", "clear_queue": true},
             {"type": "set_hero_shoot_mode", "mode": "never"}, {"type": "set_hero_velocity", "velocity": 2.5},
             {"type": "ignore_kudos", "ignore_kudos": true}, {"type": "force_upgrades"}, {"type": "reset_waves"},
             {"type": "start_run"}, {"type": "end_run", "reason": "quit"}, {"type": "end_run"})");
    // Nobody hands the run to the runner; it is found through RunControl while it exists.
    NotedRun run;
    // Update() comes before PassFrame(), so a start requested in frame 0 is counted down in that
    // frame already, and frame 5 is the first whose Update() sees the run going.
    for (int frame = 0; frame < 30; ++frame)
    {
        runner.Update(1.0f / 60);
        run.PassFrame();
    }
    EXPECT_FALSE(runner.IsRunning());
    // There is one line for each of the ten commands. The second start_run and the last end_run
    // reach only the log, as a run is already going or is over.
    EXPECT_THAT(notes, ElementsAre("start in glass_garden", "wave boilers_2, 2, 1", "shoot 1", "velocity 2.500000",
                                   "kudos ignored 1", "upgrades", "waves anew", "Gameplay is already running", "end 2",
                                   "Gameplay is not running"));
}

TEST_F(RunCommands, PassByWhatIsNotThereAndWaitForTheResults)
{
    Start(R"({"type": "queue_wave", "wave": "{0}"}, {"type": "reset_waves"}, {"type": "force_mission"},
             {"type": "message_sequence", "label": "GREETING"}, {"type": "hide_pause_button"},
             {"type": "set_results_action", "set_results_action": "continue"}, {"type": "end_run"})");
    for (int frame = 0; frame < 30; ++frame)
        runner.Update(1.0f / 60);
    // The script is held up at set_results_action, as no results screen opens, so the end_run
    // behind it leaves no line. The complaint is noted once, although Update() is called 30 times.
    EXPECT_TRUE(runner.IsRunning());
    EXPECT_THAT(notes, ElementsAre("Gameplay is not running",
                                   "Canvas Results screen should be opened in order to use this command!"));
}

TEST_F(RunCommands, TellWhenTheScriptIsAboutToShowSomething)
{
    Start(R"({"type": "reset_waves"}, {"type": "wait", "time": 1}, {"type": "show_hint"}, {"type": "hide_hint"})");
    EXPECT_FALSE(runner.IsAboutToShow());
    runner.Update(1.0f / 60);
    EXPECT_TRUE(runner.IsAboutToShow()); // it is waiting, and will point at something next
    runner.Skip();
    EXPECT_FALSE(runner.IsAboutToShow());
}
