#include "engine/ui/input/InputManager.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/ButtonMaskDevice.h"
#include "engine/ui/input/KeyboardDevice.h"
#include "engine/ui/input/PointerDevice.h"
#include "engine/ui/input/TouchPointerDevice.h"
#include "engine/ui/input/TouchScreenDevice.h"
#include "platform/app/Application.h"

namespace Tavrel
{
namespace
{
constexpr struct
{
    const char* name;
    int phase;
} Kinds[] = {
    {"pressed", InputPhase::Pressed}, {"down", InputPhase::Down}, {"released", InputPhase::Released},
    {"up", InputPhase::Up},           {"move", InputPhase::Move},
};

int FindKind(const AsciiString& name)
{
    for (const auto& kind : Kinds)
        if (name.GetHash() == AsciiString(kind.name).GetHash())
            return kind.phase;
    return 0;
}

const std::vector<App::Controller>* GetPluggedControllers()
{
    const TavrelAppDelegate* app = TavrelAppDelegate::sharedInstance();
    return app ? &app->application().GetControllers() : nullptr;
}

int GetKeyByName(const AsciiString& name) { return FindInputCode(name.View()); }

AsciiString WithoutBlanks(std::string_view text)
{
    std::string word;
    for (const char c : text)
        if (c > ' ')
            word += c;
    return AsciiString(word);
}

template <typename Action>
void ForEachWord(std::string_view list, const Action& action)
{
    while (!list.empty())
    {
        const size_t end = std::min(list.find(','), list.size());
        if (const AsciiString word = WithoutBlanks(list.substr(0, end)); !word.IsEmpty())
            action(word);
        list.remove_prefix(std::min(end + 1, list.size()));
    }
}
}

InputManager& InputManager::GetInstance()
{
    static InputManager& manager = *new InputManager;
    return manager;
}

// Devices

template <typename Device, typename... Arguments>
Device& InputManager::Add(Arguments&&... arguments)
{
    auto device = std::make_unique<Device>(std::forward<Arguments>(arguments)...);
    Device& added = *device;
    AddDevice(std::move(device));
    return added;
}

void InputManager::CreateDevices()
{
    if (!devices.empty())
        return;
    touchScreen = &Add<TouchScreenDevice>();
    Add<TouchPointerDevice>(*touchScreen);
    keyboard = &Add<KeyboardDevice>();
    Add<ButtonMaskDevice>();
    controller = &Add<GameControllerDevice>(controllerSource ? controllerSource : &GetPluggedControllers);
    Add<PointerDevice>();

    GetAppEventHub().touched.Add({this, &InputManager::OnTouched});
    GetAppEventHub().keyChanged.Add({this, &InputManager::OnKeyChanged});
    UserInterfaceManager::GetInstance().keyOfName = &GetKeyByName;
}

void InputManager::AddDevice(std::unique_ptr<InputDevice> device)
{
    device->Start();
    devices.push_back(std::move(device));
}

void InputManager::DestroyDevices()
{
    GetAppEventHub().touched.Remove({this, &InputManager::OnTouched});
    GetAppEventHub().keyChanged.Remove({this, &InputManager::OnKeyChanged});
    devices.clear();
    touchScreen = nullptr;
    keyboard = nullptr;
    controller = nullptr;
    pointerId = 0;
    isPointerSet = false;
}

void InputManager::OnTouched(uint32_t touch, bool isDown, float x, float y)
{
    touchScreen->SetTouch(touch, isDown, x, y);
}

void InputManager::OnKeyChanged(App::Key key, bool isDown) { keyboard->KeyChanged(key, isDown); }

bool InputManager::IsPressed(int code) const
{
    return std::any_of(devices.begin(), devices.end(), [code](const auto& d) { return d->IsButtonPressed(code); });
}

bool InputManager::IsDown(int code) const
{
    return std::any_of(devices.begin(), devices.end(), [code](const auto& d) { return d->IsButtonDown(code); });
}

bool InputManager::IsTouched() const { return touchScreen && touchScreen->GetNewestDownTouch(); }

// Frames

void InputManager::Update(float seconds)
{
    if (isPaused)
        return;
    UpdatePointer();
    for (size_t i = 0; i < devices.size(); ++i) // a listener may add one
        devices[i]->Poll(seconds);
}

void InputManager::SetPointer(Vector2 position)
{
    pointerPosition = position;
    isPointerSet = true;
}

void InputManager::UpdatePointer()
{
    if (std::exchange(isPointerSet, false))
    {
        const bool isNew = pointerId == 0;
        if (isNew)
            pointerId = MakeTouchId();
        ReportPointer(isNew ? InputPhase::Pressed : InputPhase::Down);
    }
    else if (pointerId)
    {
        ReportPointer(InputPhase::Released);
        pointerId = 0;
    }
}

void InputManager::ReportPointer(int phase)
{
    const auto tellAxis = [&](InputDevice& device, int code, float value)
    { device.Dispatch({.code = code, .phase = InputPhase::Move, .value = value, .position = {}}); };
    for (size_t i = 0; i < devices.size(); ++i)
    {
        InputDevice& device = *devices[i];
        if (!device.IsPointerSink())
            continue;
        device.Dispatch(
            {.code = InputCode::Pointer, .phase = phase, .touchId = pointerId, .position = pointerPosition});
        device.Dispatch({.code = InputCode::MouseButton1, .phase = phase, .value = 1, .position = {}});
        if (phase == InputPhase::Down)
        {
            tellAxis(device, InputCode::MouseAxisX, pointerPosition.x);
            tellAxis(device, InputCode::MouseAxisY, pointerPosition.y);
        }
    }
}

// Bindings

bool InputManager::LoadBindings(const AsciiString& path)
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(path);
    if (!bytes)
    {
        Log("{0}: there are no bindings, keys and controllers do nothing in the game", path);
        return false;
    }
    std::string_view text = AsText(*bytes);
    while (!text.empty())
    {
        const size_t end = std::min(text.find('\n'), text.size());
        ParseBindingLine(text.substr(0, end), path);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return true;
}

void InputManager::ParseBindingLine(std::string_view line, const AsciiString& path)
{
    const size_t colon = line.find(':');
    const size_t semicolon = line.find(';', colon == line.npos ? 0 : colon);
    if (colon == line.npos || semicolon == line.npos)
        return;
    const uint32_t action = WithoutBlanks(line.substr(0, colon)).GetHash();

    int phases = 0;
    ForEachWord(line.substr(semicolon + 1), [&](const AsciiString& kind) { phases |= FindKind(kind); });
    if (action == 0 || phases == 0)
        return;
    ForEachWord(line.substr(colon + 1, semicolon - colon - 1),
                [&](const AsciiString& name)
                {
                    const int code = FindInputCode(name.View());
                    if (code == InputCode::None)
                        Log("{0}: there is no input \"{1}\"", path, name);
                    else
                        for (const auto& device : devices)
                            device->RegisterListener(code, phases, action);
                });
}

void InputManager::BindAction(const AsciiString& action, const InputEventRouter::Listener& listener)
{
    for (const auto& device : devices)
        device->SetListener(action.GetHash(), listener);
}
}
