#pragma once

#include <QString>

// What a document still lacks of the packs that must be scanned for it.
struct TMissingPacks {
    int Lines = 0;
    int Packs = 0;

    // Tells how many packs are missing and asks the question; false, without asking, when none is.
    bool WantsToScan(const QString& Question = "Желаете ли да останете в документа и да ги сканирате?") const;
};
