#pragma once

// What is asked of the verification system. The numbers are stored.
enum TCommandType {
    ctNone,
    ctVerify,
    ctReactivate, // back into sale
    ctSupply,
    ctBulkVerify,
    ctRecoveryResults,
    ctBulkChange,
    ctBulkResults,
    ctDecommission, // out of sale, into a state that is named
    ctHttpGet,
    ctHttpPost
};
