#pragma once

#include "Library/freeform/DialogControl.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Published.h"

#include <memory>

class QWidget;

// Refuses what was typed; the dialog shows the message and
// then puts the user into the control of that property.
class EInvalidProperty : public EError {
public:
    EInvalidProperty(const QString& Property, const QString& Message) : EError(Message), Property(Property) {}

    QString Property;
};

// A small object that describes its own dialog and needs no window of its own:
//
//     class TWorkStation : public TFreeForm<TWorkStation> {
//         Q_OBJECT
//         PUBLISHED(QString, Name)
//         PUBLISHED(int, Number, 1)
//         PUBLISHED(bool, IsActive, true)
//
//     public:
//         TDialogControls GetDialogControls() const override
//         {
//             return {
//                 {"Name", "Наименование:", MaxLength(100)},
//                 {"Number", "Номер:"},
//                 {"IsActive", "Активно"},
//             };
//         }
//         void Validate() override
//         {
//             if (Name().isEmpty())
//                 throw EInvalidProperty("Name", "Въведете наименование на работното място!");
//         }
//     };
//
//     WorkStation.ExecuteAndSave(this);
//
// The dialog edits a copy; the object changes only when the user confirms and Validate raises nothing.
class TFreeFormObject : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED_WITH_RULE(QString, DialogFormCaption)

public:
    // Doesn't count as a change of the object.
    void SetDialogFormCaption(const QString& Caption) { FDialogFormCaption = Caption; }

    bool Execute(QWidget* Owner = nullptr, bool ReadOnly = false); // true when confirmed

    // What can't be saved is shown again as it was typed; false when the user gives up.
    bool ExecuteAndSave(QWidget* Owner = nullptr);

    virtual std::unique_ptr<TFreeFormObject> New() const = 0; // an empty one of the same class
    virtual void CopyFrom(const TFreeFormObject& Other);      // every property that can be written
    void Clear() { CopyFrom(*New()); }

    virtual TDialogControls GetDialogControls() const = 0;
    virtual TDialogActions GetDialogActions() { return {}; }
    virtual void Validate() {}

    // The row of such an object, for those that are kept in a table.
    virtual void Load(int ID);
    virtual void Save();
    virtual bool CanDelete(int ID);
    virtual void Delete(int ID);
};

template <typename T>
class TFreeForm : public TFreeFormObject {
public:
    std::unique_ptr<TFreeFormObject> New() const override { return std::make_unique<T>(); }
};

// Loads the object, shows its dialog and saves it when confirmed.
bool EditFreeFormObjectByID(TFreeFormObject& Object, int ID, QWidget* Owner = nullptr);
