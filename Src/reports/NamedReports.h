#pragma once

#include <QString>

class QObject;

// Previews the report of that title. Outside N-18 a user who may design reports gets the designer instead,
// when he holds exactly these keys down. Text is handed to the report.
void RunNamedReport(const QString& Title,
                    Qt::KeyboardModifiers DesignerKeys = Qt::ShiftModifier | Qt::ControlModifier,
                    const QString& Text = {});

// Prints a document with the report of that title.
void PrintNamedDocument(const QString& Title, QObject& Document);
