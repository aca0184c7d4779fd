// What nearly every source file includes anyway. Sources still name their own includes.
#pragma once

#include <QtCore>
#include <QtWidgets>

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>
