/*
 * Registers MessageBar under the BarMessage id when the program starts.
 */
#include "game/screens/MessageBar.h"

#include "game/screens/GameScreenManager.h"

namespace Tavrel
{
namespace
{
const RegisterScreen<MessageBar> registration(BarMessage);
}
}
