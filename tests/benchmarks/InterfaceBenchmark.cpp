/*
 * Measures how long the interface takes for a frame when nothing, one component or many components
 * change, when cells animate, and when texts are bound to data. Each benchmark builds its own
 * BoxScreen, shows a screen and hands Measure a function that makes the change. Measure runs that
 * function and one frame per iteration and reports the sum of both as the iteration's time.
 * MoveAll is the shared change for the benchmarks that move components.
 */
#include "engine/core/Format.h"
#include "engine/entity/DataSource.h"
#include "engine/ui/animation/UIAnimation.h"
#include "engine/ui/components/ComponentText.h"
#include "tests/benchmarks/BoxScreen.h"

#include <benchmark/benchmark.h>

// Frames of a screen with 1,000 boxes and 334 texts, and of one with 333 numbers.
namespace Tavrel
{
namespace
{
// Measures the change and the following frame together.
template <typename Change>
void Measure(benchmark::State& state, BoxScreen& interface, Change change)
{
    size_t frame = 0;
    for (auto _ : state)
    {
        const double start = BoxScreen::ThreadSeconds();
        // The count starts at 1, because 0 stands for the state before the first change, as in
        // BoundNumbersChange.
        change(++frame);
        const double changing = BoxScreen::ThreadSeconds() - start;
        interface.RunFrame();
        state.SetIterationTime(changing + interface.frameSeconds);
    }
}

void MoveAll(benchmark::State& state, BoxScreen& interface, const std::vector<ComponentVisual*>& moved)
{
    std::vector<Vector3> places;
    for (const ComponentVisual* box : moved)
        places.push_back(box->position);
    Measure(state, interface,
            [&](size_t frame)
            {
                // Offsets are added to the original places, so the components stay within 7 units
                // of them in each direction instead of drifting away. In frame 1, the component
                // with k = 1 is shifted by 2,4 and in frame 2 by 3,5.
                for (size_t k = 0; k < moved.size(); ++k)
                    moved[k]->position = places[k] + Vector3{float((frame + k) % 8), float((frame + 3 * k) % 8), 0};
            });
}

std::vector<ComponentVisual*> FindBoxes(Component& screen)
{
    std::vector<ComponentVisual*> boxes = FindAll<ComponentVisual>(screen);
    // A ComponentText is found as a ComponentVisual too, so the texts have to be removed to leave
    // the boxes.
    std::erase_if(boxes, [](const ComponentVisual* each) { return each->IsKindOf<ComponentText>(); });
    return boxes;
}

void NothingChanges(benchmark::State& state)
{
    BoxScreen interface;
    interface.Show();
    Measure(state, interface, [](size_t) {});
}

void AllMove(benchmark::State& state)
{
    BoxScreen interface;
    MoveAll(state, interface, FindBoxes(interface.Show()));
}

void AllTextsMove(benchmark::State& state)
{
    BoxScreen interface;
    const auto texts = FindAll<ComponentText>(interface.Show());
    MoveAll(state, interface, {texts.begin(), texts.end()});
}

void OneChangesItsColour(benchmark::State& state)
{
    BoxScreen interface;
    ComponentVisual& box = *FindBoxes(interface.Show())[500];
    // The byte wraps from 255 to 0, which still changes the colour in every frame.
    Measure(state, interface, [&](size_t frame) { box.colour = Colour::FromBytes(uint8_t(frame), 0, 0); });
}

void OneTextChanges(benchmark::State& state)
{
    BoxScreen interface;
    ComponentText& text = *FindAll<ComponentText>(interface.Show())[100];
    // Numbers from 100 to 999 keep the text at the same length.
    Measure(state, interface, [&](size_t frame) { text.text = Format("Text {0}", 100 + frame % 900); });
}

// All cells move and fade in, then go back.
void AllCellsAnimate(benchmark::State& state)
{
    BoxScreen interface;
    for (ComponentVisual* box : FindBoxes(interface.Show()))
    {
        if (box->GetStyleName() != DefaultId("cell"))
            continue;
        const Vector3 place = box->position;
        const Colour colour = box->colour;
        const auto pulse = MakeSmart<UIAnimation>(AnimationId("pulse"));
        // 500 measured frames last more than eight seconds and the keyframes span two, so the
        // animation must repeat to be running throughout.
        pulse->loopCount = -1;
        for (const uint32_t second : {0, 1, 2})
        {
            const uint8_t alpha = second == 1 ? 255 : 51;
            pulse->AddKeyframe<Colour>(
                PropertyId("colour"),
                {1000 * second, 0, Colour::FromBytes(colour.Red(), colour.Green(), colour.Blue(), alpha)});
            pulse->AddKeyframe<Vector3>(PropertyId("position"),
                                        {1000 * second, 0, second == 1 ? place + Vector3{20, 10, 0} : place});
        }
        box->AddAnimation(pulse);
        box->PlayAnimation("pulse");
    }
    Measure(state, interface, [](size_t) {});
}

// 333 numbers that are bound to data; the argument says how many change in each frame
void BoundNumbersChange(benchmark::State& state)
{
    constexpr int Count = 333;
    BoxScreen interface;
    // The Id is what the paths @(data)[i] refer to, and the name numbers is the one under which
    // the data source is created below.
    std::string xml = "<component type='ComponentDataSource' Id='data'><property name='dataSource' value='numbers'/>"
                      "</component>";
    for (int i = 0; i < Count; ++i)
        xml += Format("<component type='ComponentText' style='label'><property name='position' value='{0},{1},0'/>"
                      "<property name='width' value='60'/><property name='height' value='14'/><DataSourceBindings>"
                      "<Property name='text' path='@(data)[{2}]'/></DataSourceBindings></component>",
                      i % 21 * 60, i / 21 * 14, i);
    const SmartPtr<VelloUI::DataSource> numbers = VelloUI::DataSource::GetOrCreate("numbers");
    const auto change = [&numbers](size_t frame, int64_t count)
    {
        VelloUI::DataSourceEdit edit = numbers->Edit();
        // Keeps each number at five digits, from 10000 to 99999. One frame adds 7919 before the
        // remainder is taken, so each number that is written also changes: number 0 is 10000 at
        // first and 17919 in frame 1.
        for (Json::ArrayIndex i = 0; i < Json::ArrayIndex(count); ++i)
            (*edit.GetValue())[i] = int(10000 + (frame * 7919 + i * 31) % 90000);
    };
    // Fills in all numbers before the screen is shown, because with the arguments 1 and 0 the
    // others are never written again.
    change(0, Count);
    interface.AddScreen("numbers", xml);
    interface.Show("numbers");
    Measure(state, interface, [&](size_t frame) { change(frame, state.range(0)); });
}

// UseManualTime makes the benchmarks report what Measure sets, rather than elapsed time that
// includes the start and end of the renderer's frame.
BENCHMARK(NothingChanges)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);
BENCHMARK(AllMove)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);
BENCHMARK(AllTextsMove)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);
BENCHMARK(OneChangesItsColour)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);
BENCHMARK(OneTextChanges)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);
BENCHMARK(AllCellsAnimate)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);
BENCHMARK(BoundNumbersChange)
    ->Arg(333)
    ->Arg(1)
    ->Arg(0)
    ->Unit(benchmark::kMicrosecond)
    ->UseManualTime()
    ->Iterations(500);
}
}
