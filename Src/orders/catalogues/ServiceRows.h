#pragma once

#include "Platform/xml/XMLNode.h"
#include "Src/core/files/RowFile.h"
#include "Src/core/files/RowReaders.h"

// The rows in the reply of an ordering service: an element each, with its values in attributes or in elements
// of their own. A text that should be a number and isn't counts as none, and is noted.
class TServiceRows : public TRowReader {
public:
    // The rows are the root's Items, or the Inner elements in each Item's List. The latter know the values of
    // their Item, too.
    TServiceRows(const TXMLNode* Root, const QString& Item, const std::vector<TRowValue>& Values);
    TServiceRows(const TXMLNode* Root, const QString& Item, const QString& List, const QString& Inner,
                 const std::vector<TRowValue>& Values);

    bool ZeroIsNone = false; // a number of 0 counts as none
    mutable QStringList Unreadable;

    void Restart() override { FNo = 0; }
    bool Next() override { return ++FNo <= Total(); }
    QString Text(const char* From) const override;
    qint64 Done() const override { return FNo; }
    qint64 Total() const override { return static_cast<qint64>(FRows.size()); }

private:
    QString Found(const char* From) const;
    QString Number(QString Text, bool IsWhole) const;

    struct TItem {
        const TXMLNode *Node, *Outer;
    };
    std::vector<TItem> FRows;
    const std::vector<TRowValue>& FValues;
};
