#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

// The version resource of a Windows program or library as the linker put it there,
// read on every system. Nothing when the file has none; an empty block when the file
// ends before it. The running program always has one: where its file cannot carry a
// resource, it is made from the version that the program gave itself at start.
std::optional<QByteArray> ReadVersionBlock(const QString& FileName);
