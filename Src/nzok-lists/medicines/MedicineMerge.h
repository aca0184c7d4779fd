#pragma once

#include "Src/core/files/RowFile.h"
#include "Src/core/named-settings/EnvironmentVariables.h"

#include <QHash>

// Whether medicines keep the pharmacy's names in place of those in the fund's list.
inline const TEnvVar<bool> KeepsArticleNames{"KeepArticleNamesInNZOKUpdates", false};

// Takes the rows of the fund's list of medicines over, in the caller's unit of work. A row is compared with
// the medicine that the pharmacy has under its code, and only what differs is written; the pharmacy's own
// columns stay. A new medicine, or one with another pack, is saved as an article: one that is refused stays
// as it was, is listed as a fault of its row, and can't be prescribed until the pharmacy has settled that.
// Until the list's day the packs of known medicines are sold and counted as they are.
class TMedicineMerge {
public:
    explicit TMedicineMerge(QDate ListDate = {}) : FListDate(ListDate) {}
    static TRowTarget Into(const std::shared_ptr<TMedicineMerge>& Merge);
    void Finish(); // call it after the last row: medicines without one have left the list

    // Gives the medicines the packs of the list once its day has come. Answers those that can't have them.
    QStringList ChangeDuePacks();

private:
    struct TMedicine {
        int ID = 0;
        std::vector<QVariant> Values; // in the order of the columns
        int MeasureID = 0, MeasureNameID = 0, Factor = 1;
        QString MeasureName = {};
        bool IsListed = false;
    };

    void Begin(const TRowFile& File);
    void Take(TRow& Row);
    void Add(const TRow& Row);
    static void ChangePack(const TMedicine& Medicine, int Factor, int MeasureNameID);
    void RenameMeasure(const TRow& Row, const TMedicine& Medicine);
    void WriteChanges(const TRow& Row, const TMedicine& Medicine);
    void WriteCommonCode(const TRow& Row);
    int ProducerID(const QString& Name);
    int MeasureNameID(const QString& Name);

    const QDate FListDate;
    bool FPacksWait = false; // the new packs hold only from the list's day
    bool FKeepsNames = false;
    QStringList FColumns;
    // So many of the first columns are the article's; the others are the fund's.
    qsizetype FArticleColumns = 0;
    QHash<QString, TMedicine> FMedicines;
    QHash<QString, QString> FCommonCodes;
    QHash<QString, int> FProducers, FMeasureNames;
};
