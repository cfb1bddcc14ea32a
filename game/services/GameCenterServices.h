#pragma once

namespace Tavrel
{
// The game service that knows the player: who he is decides whether scores and achievements can be reported.
class GameCenterServices
{
public:
    static GameCenterServices& GetInstance();

    void AuthenticateLocalPlayer(); // answers a frame later at the earliest
    bool IsAuthenticationFinished() const { return isFinished; }
    bool IsLocalPlayerAuthenticated() const { return isAuthenticated; }

    // The service's own button, which some devices lay over the menus. Where there is none, the game shows its own.
    void ShowAccessPoint(bool isShown) { isAccessPointShown = isShown; }
    bool IsAccessPointActive() const { return hasAccessPoint && isAccessPointShown; }
    bool hasAccessPoint = false;

private:
    bool isFinished = false;
    bool isAuthenticated = false;
    bool isAccessPointShown = false;
};
}
