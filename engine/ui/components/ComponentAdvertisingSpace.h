#pragma once

#include "engine/ui/components/ComponentTexture.h"

namespace Tavrel
{
class Advertisement;

// Shows an advertisement in its own proportions. The child "closeButton" is hidden for the first few seconds; without
// an advertisement it can be pressed at once.
class ComponentAdvertisingSpace : public ComponentTexture
{
public:
    ComponentAdvertisingSpace();
    ~ComponentAdvertisingSpace() override;

    Property<AsciiString> adspaceDimensions{this, "adspaceDimensions"}; // "320x50"; empty: any
    Property<AsciiString> adspaceName{this, "adspaceName"}; // identifies this place to the advertising service
    Property<bool> autoShowCloseBtn{this, "autoShowCloseBtn", true};
    Property<float> autoShowCloseBtnInTime{this, "autoShowCloseBtnInTime", 5}; // in seconds

    void Update(float seconds) override;
    void OnLoaded() override;
    void OnLoadComplete() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void OnChildAdded(GameCoreEntity& child, GameCore::AttachReason reason) override;

private:
    enum class State
    {
        Idle,
        Paused, // an advertisement is loaded but can't be seen
        Showing
    };

    void ReadDimensions();
    void TakeDimensions();
    void KeepProportions();
    void Request();
    void Show(float seconds);
    void ShowPicture(const SmartPtr<Texture2D>& picture);
    void Pause();
    void PlaceAdvertisement();
    void ShowCloseButton();
    void HideCloseButton(); // for a while, if autoShowCloseBtn is set
    void OnReset(Component&);

    SmartPtr<Advertisement> advertisement;
    State state = State::Idle;
    Vector2 dimensions = Vector2::One;
    GameCore::GameCoreEntityWeakPtr<ComponentVisual> closeButton;
    float untilCloseButton = 0;
    bool isCloseButtonAwaited = false;
    bool isRequested = true;
    bool hasNewWidth = false;
    bool hasNewHeight = false;
};
}
