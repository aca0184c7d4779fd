#pragma once

#include "Platform/values/Published.h"

class TDVReader;
class TDVWriter;

// The base of master data: articles, groups, measures, suppliers, doctors. A record loads and stores itself, and
// travels whole on the typed value stream.
class TNomenklatureObject : public TPublishedObject {
    Q_OBJECT

public:
    using TPublishedObject::TPublishedObject;

    virtual bool Load(int ID) = 0; // false when there is no such record
    virtual void Save() = 0;
    virtual void WriteToStream(TDVWriter& Writer) const = 0;
    virtual void ReadFromStream(TDVReader& Reader) = 0;
    virtual bool NameExists() const = 0; // does another record of the database have its name?
};
