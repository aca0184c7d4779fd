#pragma once

#include "Src/verification/packs/EMVSInfo.h"

enum TIssueKind { ikWriteOff = 1, ikSample, ikProtocol, ikShortage };

// Rows of N_INV_COR_REASON that the program knows.
enum TIssueReason { irNone = 0, irDestroyed = 3, irDeliveryCorrection = 5, irStolen = 8 };

// What a kind of issue document is in one store.
struct TIssueType {
    int ID;        // its DOCUMENT_TYPE_ID
    int EditRight; // for a stored one; 0: none is needed
    const char* Caption;
    TProductState PackState; // what its packs become
};

inline const TIssueType& IssueType(TIssueKind Kind, bool IsNZOK)
{
    static const TIssueType Types[][2] = {
        {{3, 2211, "Изписване брак - Свободна", psDestroyed},
         {7, 2321, "Изписване брак - НЗОК", psDestroyed}},
        {{4, 2221, "Изписване мостра - Свободна", psSample}, {8, 0, "Изписване мостра - НЗОК", psSample}},
        {{10, 2231, "Изписване протокол - Свободна", psSupplied},
         {11, 2387, "Изписване протокол - НЗОК", psSupplied}},
        {{17, 2231, "Изписване липси - Свободна", psStolen}, {18, 2387, "Изписване липси - НЗОК", psStolen}},
    };
    return Types[Kind - 1][IsNZOK];
}
