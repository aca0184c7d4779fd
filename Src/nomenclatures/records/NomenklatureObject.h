#pragma once

#include "Library/Controls/StoredTexts.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Published.h"
#include "Src/core/database/ChangeDatabase.h"

class QIODevice;
class TDataSet;
class TDVReader;
class TDVWriter;
class TRecordTable;

enum TUpdateAction { uaAdd = 1, uaEdit, uaDelete }; // the central server's numbers

// What the central server of a chain calls a kind of record, and the sentences for the user.
struct TCentralRecord {
    int NomenclatureID = 0;   // 0 when the server doesn't keep such records
    QString Kind;             // such as "група стоки"
    QString AlreadyRequested; // told when a new record of this name has been requested already
    QString AlreadyThere;     // told when the pharmacy has a record of this name
};

// The base of master data: articles, groups, measures, suppliers, doctors. A record loads and stores itself,
// and can be written whole to a typed value stream. Most are their properties and a table that says which
// columns keep them:
//
//     class TShelf : public TNomenklatureObject {
//         Q_OBJECT
//         PUBLISHED(QString, NAME)
//
//     public:
//         Q_INVOKABLE TShelf() {}
//
//     protected:
//         const TRecordTable& Table() const override; // {"SHELF", {"ID", "NAME"}}
//     };
//
// In a chain with a central server the master data is the server's. There a change becomes a request, and
// nothing is written here; Save and Delete see to that.
class TNomenklatureObject : public TPublishedObject, public IStoredTexts {
    Q_OBJECT
    PUBLISHED_WITH_RULE(int, ID, -1)

public:
    using TPublishedObject::TPublishedObject;

    void SetID(const int& Value) { FID = Value; }
    bool IsNew() const { return FID < 1; }
    void SetModified(bool Modified);

    virtual bool Load(int ID); // false, with nothing changed, when there is no such record
    virtual void LoadFromDataSet(const TDataSet& Row);
    void Clear();
    virtual void Assign(const TNomenklatureObject& Other); // Other must be of the same class

    // Tells the user what is wrong, and answers the property
    // that has to be mended. Empty when the record can be saved.
    virtual QString Validate() { return {}; }
    virtual void Save(bool AskUser = true); // AskUser is false for imports, which don't ask about each record
    virtual void Delete();
    virtual QString DisplayName() const { return property("NAME").toString(); }
    int TextLength(const QString& Property) const override;
    virtual bool NameExists() const; // another record of the database has the same name

    virtual void WriteToStream(TDVWriter& Writer) const;
    virtual void ReadFromStream(TDVReader& Reader);
    void SaveToPackedStream(QIODevice& Stream) const;
    void LoadFromPackedStream(QIODevice& Stream);
    void LoadFromFile(const QString& FileName);

    // Asks the central server for the change, after the user has confirmed and explained it. False when the
    // pharmacy writes its master data itself. True even when the user has given the change up.
    bool SendUpdateRequest(TUpdateAction Action, bool AskUser = true) const;
    // The reason not to request a new record: one with its name is there, or was requested already. Empty
    // when it can be requested.
    QString WhyNotRequested() const;

protected:
    virtual const TRecordTable& Table() const = 0;
    // True when the change is up to the central server, and nothing more is to be saved here.
    bool LeavesToServer(bool AskUser);
    // Stores the record and commits. A record that couldn't be stored is as it was before.
    void StoreUnder(const std::vector<TLock>& Locks = {lkArticles});
    virtual void Store();  // called inside the change of the database by StoreUnder
    virtual void Remove(); // called inside the change of the database by Delete
    // Stores what the pharmacy decides itself, even when the rest goes to the server as a request.
    virtual void StoreOwnDecisions() {}

    virtual TCentralRecord CentralRecord() const { return {}; }
    virtual bool AreNamePropertiesIdentical(const TNomenklatureObject& Other) const;
    bool IsCentralChange() const { return FCentralChange; }

    template <typename T>
    void Publish(T& Field, const T& Value)
    {
        FCentralChange = FCentralChange || Field != Value;
        TPublishedObject::Publish(Field, Value);
    }
    template <typename T>
    void PublishHere(T& Field, const T& Value)
    {
        TPublishedObject::Publish(Field, Value);
    }

    // Shows the message. Validate returns what this answers.
    static QString Refuse(const QString& Property, const QString& Message);

private:
    bool MayBeAdded(const TCentralRecord& Central) const;
    bool IsRequested(const TCentralRecord& Central) const;

    // The part that the central server keeps was changed since the record was loaded.
    bool FCentralChange = false;
};

// A property that each pharmacy of a chain settles for itself.
#define PUBLISHED_HERE(Type, Name, ...)                                                                      \
    PUBLISHED_WITH_RULE(Type, Name, __VA_ARGS__)                                                             \
    void Set##Name(const Type& Value)                                                                        \
    {                                                                                                        \
        PublishHere(F##Name, Value);                                                                         \
    }

bool IsSameName(const QString& A, const QString& B); // false when one is empty; ignores the letter case
