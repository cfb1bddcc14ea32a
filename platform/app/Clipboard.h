#pragma once

#include <string>

namespace App
{

bool CopyToClipboard(const std::string& text); // UTF-8; false without a window system

}
