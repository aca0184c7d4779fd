#pragma once

#include "Src/core/users/Rights.h"
#include "Src/verification/packs/EMVSInfo.h"

enum TIssueKind { ikWriteOff = 1, ikSample, ikProtocol, ikShortage, IssueKindsEnd };

// The rows of N_INV_COR_REASON that the program knows.
enum TIssueReason { irNone = 0, irDestroyed = 3, irDeliveryCorrection = 5, irStolen = 8 };

// What applies to a kind of issue document in one store.
struct TIssueType {
    int ID;        // the DOCUMENT_TYPE_ID
    int EditRight; // the right to edit a stored document; 0 when none is needed
    const char* Caption;
    TProductState PackState; // the state that the packs get
};

inline const TIssueType& IssueType(TIssueKind Kind, bool IsNZOK)
{
    static const TIssueType Types[][2] = {
        {{3, raWriteOffs, "Изписване брак - Свободна", psDestroyed},
         {7, raFundWriteOffs, "Изписване брак - НЗОК", psDestroyed}},
        {{4, raSamples, "Изписване мостра - Свободна", psSample},
         {8, 0, "Изписване мостра - НЗОК", psSample}},
        {{10, raProtocols, "Изписване протокол - Свободна", psSupplied},
         {11, raFundProtocols, "Изписване протокол - НЗОК", psSupplied}},
        {{17, raProtocols, "Изписване липси - Свободна", psStolen},
         {18, raFundProtocols, "Изписване липси - НЗОК", psStolen}},
    };
    static_assert(std::size(Types) == IssueKindsEnd - ikWriteOff);
    return Types[Kind - ikWriteOff][IsNZOK];
}
