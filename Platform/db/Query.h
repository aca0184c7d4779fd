#pragma once

#include "Platform/data/DataSet.h"
#include "Platform/db/BackgroundSelect.h"

#include <QHash>

class TTransaction;

// The rows of a SELECT as a data set. Parameters are kept by name and used at every opening; changing the
// text or a parameter of an open query shows at the next Refresh.
//
// A grid edits a query that has its own statements: their parameters are filled from the row's columns of the
// same names, and :OLD_<column> gives the value before the edit.
class TQuery : public TDataSet {
    Q_OBJECT

public:
    explicit TQuery(TTransaction& Transaction, const QString& Sql = {}, QObject* Owner = nullptr);
    ~TQuery() override;

    QString Sql() const { return FSql; }
    void SetSql(const QString& Sql);
    void SetParam(const QString& Name, const QVariant& Value) { FParams.insert(Name.toUpper(), Value); }
    QVariant Param(const QString& Name) const { return FParams.value(Name.toUpper()); }
    TTransaction& Transaction() const { return FTransaction; }

    // Takes columns or expressions as the SELECT knows them, replaces its ORDER BY and reads the rows anew.
    bool CanSort() const override { return true; }
    void SortBy(const QString& Columns) override;

    // The database does the filtering, over the columns of the result.
    bool CanFilter() const override { return true; }
    void SetFilter(const TRowFilter& Filter) override;
    void SetFilterSoon(const TRowFilter& Filter) override;
    bool IsFiltering() const override { return FSearch && FSearch->IsRunning() && !FShowsFirst; }

    QString InsertSql, UpdateSql, DeleteSql;

    int KnownRows() const override { return FRows.Count(); }
    bool HasMore() const override { return FHasMore; }
    void Fetch(int Rows) override;
    QVariant Value(int Row, int Field) const override;
    using TDataSet::Value;
    bool CanModify() const override;

protected:
    TFieldDefs DoOpen() override;
    void DoClose() override;
    quint64 RowId(int Row) const override { return reinterpret_cast<quint64>(FRows.Id(Row)); }
    int DoInsert(int Row) override;
    void DoSetValue(int Row, int Field, const QVariant& Value) override;
    int DoPost(int Row, bool IsNew, const QVariantList& OldValues) override;
    void DoCancel(int Row, bool IsNew, const QVariantList& OldValues) override;
    void DoDelete(int Row) override;

private:
    TStatement& Prepared(const QString& Sql);
    QString Filtered(QHash<QString, QVariant>& Params, bool OnlyFirst = false);
    bool BestComeFirst() const;
    void ShowFiltered();
    void Search(bool OnlyFirst);
    void Show(TBackgroundSelect::TFound& Found);
    void Run(const QString& Sql, int Row, const QVariantList& OldValues);

    TTransaction& FTransaction;
    QString FSql;
    QHash<QString, QVariant> FParams;
    TRowFilter FFilter;
    TFieldDefs FColumns; // of the SELECT in FColumnsOf
    QString FColumnsOf;
    std::shared_ptr<TTransaction> FFoundIn; // of a statement that the search has handed over
    std::unique_ptr<TStatement> FStatement; // stays prepared between openings
    TRowStore FRows;
    QHash<const char*, QVariantList> FEdited; // rows that no longer hold what the server sent
    bool FHasMore = false;
    bool FComesBack = false; // opens again with the connection
    QVariantList FLeftAt;    // the keys of the row that was the current one when it closed
    std::unique_ptr<TBackgroundSelect> FSearch;
    bool FSearchesFirst = false;                 // it looks only for the rows that come first, in no time
    bool FShowsFirst = false;                    // the first ones are shown while the others are searched
    TBackgroundSelect::TFound* FFound = nullptr; // a search whose rows are being taken over
};
