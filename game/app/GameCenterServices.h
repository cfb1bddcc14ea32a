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

private:
    bool isFinished = false;
    bool isAuthenticated = false;
};
}
