#pragma once

#include <QStringList>

#include <optional>

// Switches of the command line are found in any letter case; the word behind a switch is its value.
bool HasSwitch(const QStringList& CommandLine, const QString& Switch);
std::optional<QString> WordAfter(const QStringList& CommandLine, const QString& Switch);
