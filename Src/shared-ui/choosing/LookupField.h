#pragma once

#include "Library/Controls/DVEdit.h"
#include "Platform/forms/FormPart.h"

#include <QLabel>

#include <optional>

// A record that the user names by typing its code, or chooses from its list with F1. The field then shows its
// number, and its name beside.
class TLookupField : public TFormPart {
public:
    struct TRecord {
        int No;
        QString Name;
        QString Code = {}; // shown in place of the number
    };
    using TFound = std::optional<TRecord>;

    explicit TLookupField(const QString& Prompt = {}); // stands in place of the name without a record

    QString NoCode = "0"; // what the edit shows without a record
    std::function<TFound(const QString& Typed)> Find;
    std::function<TFound(int CurrentNo)> Pick; // nothing when the user gave up

    CONTROL(TDVEdit, edCode, etString);

    const TFound& Record() const { return FRecord; }
    void Show(const TFound& Record);
    const TRecord& Demand(const QString& Refusal); // raises without a record, and takes the focus
    void RefuseUnfound(); // raises after a text that names nothing, once: from then on no record is meant

private:
    CONTROL(QLabel, lblName);
    ACTION(acLookup, "Избор (F1)", "F1");
    void acLookupExecute();

    const QString FPrompt;
    TFound FRecord;
};
