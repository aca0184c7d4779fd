#pragma once

#include "Src/core/documents/DeliveryKind.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"
#include "Src/nomenclatures/articles/ArticlePromotions.h"
#include "Src/nomenclatures/articles/ArticleRepeatablePromotions.h"
#include "Src/nomenclatures/articles/ArticleSubstitudes.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/nomenclatures/records/NomenklatureObject.h"

#include <QMap>

#include <functional>

// Measures in which an article is not sold freely, by the IDs of their names.
struct TBlockedForDirectSaleMeasures : QSet<int> {
    using QSet<int>::QSet;
    bool IsBlocked(int MeasureNameID) const { return contains(MeasureNameID); }
};

// In which measure a supplier's files count an article: the ID of its name by the supplier.
using TSupplierAutoDeliveryMeasures = QMap<int, int>;

// Anything that the pharmacy sells: names, barcodes, prices and their limits, what the health fund says about
// it, its measures, promotions and substitutes. The properties are called like the columns that keep them.
//
//     TArticle Article;
//     if (Article.Load(FindArticleIDByBarcode(Barcode)))
//         Line.Take(Article, Article.GetPromotionForDate(N18Now()));
//
// Edit and AddNew show it in its window; whoever calls them saves it.
class TArticle : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED(QString, ANAME) // in Latin letters
    PUBLISHED(QString, CYR_NAME)
    PUBLISHED_WITH_RULE(QString, BARCODE1)
    PUBLISHED_WITH_RULE(QString, BARCODE2)
    PUBLISHED(int, GROUP_ID)
    PUBLISHED(int, PRODUCER_ID)
    PUBLISHED(QString, DESCRIPTION)
    PUBLISHED(double, VAT, 20)
    PUBLISHED(bool, IS_MEDICINE)
    PUBLISHED_WITH_RULE(int, DRUG_TYPE_ID) // form for controlled drugs, 0 for none
    PUBLISHED(bool, WITH_PRESCRIPTION_ONLY)
    PUBLISHED(QString, GENERICA)
    PUBLISHED(QString, ACTIVE_QUANTITY)
    PUBLISHED(QString, ATC_CODE)
    PUBLISHED(bool, EMVS_PRODUCT) // its packs are verified

    PUBLISHED(Currency, BASE_PRICE) // of the ministry
    PUBLISHED(bool, IS_MINISTRY_PRICE)
    PUBLISHED(Currency, DIRECT_SALE_MAX_PRICE) // 0, here and below: no limit
    PUBLISHED_HERE(double, MAX_OVERRATE)
    PUBLISHED_HERE(double, DEFAULT_DISCOUNT)
    PUBLISHED_HERE(Currency, DEFAULT_DIRECT_SALE_PRICE)
    PUBLISHED_HERE(Currency, DEFAULT_NZOK_SALE_PRICE)
    PUBLISHED_HERE(bool, DO_NOT_USE_CLIENT_CARD_DISCOUNT)

    PUBLISHED_HERE(bool, IS_SALABLE, true)
    PUBLISHED_HERE(int, SHELF_ID, 1)
    PUBLISHED_HERE(bool, PRINT_BARCODE)
    PUBLISHED_HERE(int, SALE_DEFAULT_MEASURE_ID)
    PUBLISHED_HERE(int, AUTO_DELIVERY_MEASURE_ID)
    PUBLISHED_HERE(double, MIN_RESERVE)
    PUBLISHED_HERE(double, MAX_RESERVE)
    PUBLISHED_HERE(int, MIN_RESERVE_MEASURE_ID)
    PUBLISHED_HERE(bool, EXPORT_TO_SERVICES)
    PUBLISHED_HERE(bool, BLOCK_ORDERS_AND_DELS)
    PUBLISHED_WITH_RULE(QString, ADDITIONAL_INFO)
    PUBLISHED_HERE(bool, SHOW_ADDITIONAL_INFO_IN_DIRECT_SALE)
    PUBLISHED_HERE(bool, SHOW_ADDITIONAL_INFO_IN_SALE_NZOK)

    // The health fund's data. An article without NZOK_CODE has none.
    PUBLISHED(QString, NZOK_CODE)
    PUBLISHED(int, NZOK_GROUP, 1)
    PUBLISHED(Currency, REINBURSEMENT)
    PUBLISHED(Currency, REINBURSEMENT_OLD)
    PUBLISHED(Currency, MAX_PRICE)
    PUBLISHED(Currency, MAX_PRICE_OLD)
    PUBLISHED(Currency, MAX_PATIENT_PRICE)
    PUBLISHED(int, QUANTITY_PER_PACK, 1)
    PUBLISHED(int, PRESCRIPTION_TYPE_ID, 1)
    PUBLISHED(int, PRODUCT_GROUP_ID, 1)
    PUBLISHED(int, MEDICAL_ARTICLE_TYPE_ID)
    PUBLISHED(bool, IS_ACTIVE, true)
    PUBLISHED(bool, IS_FREE)
    PUBLISHED(bool, IS_FULLY_PAID)
    PUBLISHED(bool, IS_DIVISIBLE)
    PUBLISHED(bool, IS_STANDALONE)
    PUBLISHED(bool, IS_CONTROLLED_DOSE)
    PUBLISHED(bool, IS_CONTRACT_DISCOUNTED)
    PUBLISHED(double, MIN_AGE)
    PUBLISHED(double, MAX_AGE)
    PUBLISHED_HERE(bool, HAS_STICKER)
    PUBLISHED_HERE(int, NZOK_SHELF_ID, 1)
    PUBLISHED_HERE(double, DEFAULT_DISCOUNT_NZOK)
    PUBLISHED_HERE(int, PRESCRIPTION_PERIOD)
    PUBLISHED_HERE(double, DAY_DOSE_ALLOWED)
    PUBLISHED_HERE(double, MIN_RESERVE_NZOK)
    PUBLISHED_HERE(double, MAX_RESERVE_NZOK)
    PUBLISHED_HERE(int, MIN_RESERVE_NZOK_MEASURE_ID)

    // The drug agency (IAL) and the price register (NSCRLP).
    PUBLISHED(QString, IAL_NAME)
    PUBLISHED(QString, IAL_INN)
    PUBLISHED(QString, IAL_PRU)
    PUBLISHED(QString, NSCRLP_CODE)
    PUBLISHED(Currency, NSCRLP_MAX_PRICE)
    PUBLISHED(bool, NSCRLP_IS_PRIL1)
    PUBLISHED(bool, NSCRLP_IS_PRIL2)
    PUBLISHED(bool, NSCRLP_IS_PRIL3)
    PUBLISHED(bool, NSCRLP_IS_PRIL4)

    // What follows from the rest.
    Q_PROPERTY(bool IS_DRUG READ IS_DRUG)
    Q_PROPERTY(int VATLevel READ VATLevel WRITE SetVATLevel)
    Q_PROPERTY(Currency DeliveryPriceLimit READ DeliveryPriceLimit)
    Q_PROPERTY(Currency LAST_DELIVERY_ITEM_SALE_PRICE READ LAST_DELIVERY_ITEM_SALE_PRICE)
    Q_PROPERTY(int AtomicMeasureID READ AtomicMeasureID)
    Q_PROPERTY(int AtomicMeasureFactor READ AtomicMeasureFactor)
    Q_PROPERTY(QString AtomicMeasureName READ AtomicMeasureName)
    Q_PROPERTY(int PackMeasureID READ PackMeasureID)

public:
    Q_INVOKABLE TArticle() {}

    void SetBARCODE1(const QString& Value);
    void SetBARCODE2(const QString& Value);
    void SetDRUG_TYPE_ID(const int& Value) { Publish(FDRUG_TYPE_ID, Value); }
    void SetADDITIONAL_INFO(const QString& Value);      // without it there is nothing to show
    bool IS_DRUG() const { return DRUG_TYPE_ID() > 0; } // controlled
    int VATLevel() const; // the rate of VAT that the fiscal device knows; -1 for none
    void SetVATLevel(int ID);
    Currency DeliveryPriceLimit() const;
    Currency LAST_DELIVERY_ITEM_SALE_PRICE() const { return FLastSalePrice; }

    bool Load(int ID) override;
    bool LoadByID(int ID) { return Load(ID); }
    bool FindByText(const QString& Text, const TArticleConditions& Of = {}); // as FindArticleIDByText
    bool LoadForNHIFDate(int ID, QDate Date);           // with the fund's data of that date
    void LoadFromDataSet(const TDataSet& Row) override; // a row of SelectArticles
    void Assign(const TNomenklatureObject& Other) override;

    // Among what the fund pays for with a disease, with its data of that date: found by a typed text, chosen
    // from the stock, or chosen from the stock of the same substance. They raise for an article that nobody
    // may move.
    bool FindForNZOKSaleOnDate(const QString& Text, const QString& DiseaseCode, QDate Date);
    bool SelectInStockForDiseaseOnDate(const QString& DiseaseCode, QDate Date);
    bool SelectNZOKStockForDiseaseOnDate(const QString& DiseaseCode, const QString& Text, QDate Date);
    bool SelectInStock();                 // among all that the fund pays for, whatever the disease
    bool IsNZOKInactiveAfterDate() const; // the fund has withdrawn it from prescriptions after a date

    QString DisplayName() const override { return CYR_NAME(); }
    int TextLength(const QString& Property) const override;
    bool NameExists() const override;
    QString Validate() override;
    bool ConfirmDeactivation(bool WasSalable);
    bool IsModified() const;
    void Save(bool AskUser = true) override;
    bool HasNZOKData() const { return !NZOK_CODE().isEmpty(); }

    // The period of the fund that its data is from; -1 for the present one.
    int NHIF_PERIOD_ID() const { return FPeriodID; }
    QString PeriodText() const;

    // A new article, with a pack as its measure and, above a factor of 1, that atomic measure.
    void MakeNew(int AtomicFactor = 1, const QString& AtomicMeasureName = {});

    // In their window, and stored; false when the user gave up. What can't be stored opens again as it was
    // typed; Check may refuse it, too.
    bool Edit(bool DrugReferenceMode = false);
    bool AddNew(int AtomicFactor = 1, const QString& AtomicMeasureName = {},
                const std::function<void()>& Check = {});

    const TArticleMeasures& Measures() const { return FMeasures; }
    void SetMeasures(TArticleMeasures Measures); // in any order: the one with the largest factor is atomic
    bool HasAtomicMeasure() const { return FindAtomicMeasure(FMeasures) != nullptr; }
    int AtomicMeasureID() const;
    int AtomicMeasureFactor() const; // atomic units in a pack
    QString AtomicMeasureName() const;
    int PackMeasureID() const;
    int GetMeasureNameID(int MeasureID) const;                   // -1 when it isn't the article's
    int GetFirstDirectSaleMeasure() const;                       // -1 when all are blocked
    int GetAutoDeliveryMeasureForSupplier(int SupplierID) const; // in which the supplier's files count

    const TBlockedForDirectSaleMeasures& BlockedForDirectSale() const { return FBlocked; }
    void SetBlockedForDirectSale(const TBlockedForDirectSaleMeasures& Blocked);
    const TSupplierAutoDeliveryMeasures& SupplierAutoDeliveryMeasures() const { return FSupplierMeasures; }
    void SetSupplierAutoDeliveryMeasures(const TSupplierAutoDeliveryMeasures& Measures);

    TArticlePromotions Promotions;
    TArticleRepeatablePromotions RepeatablePromotions;
    void SetRepeatablePromotions(const TArticleRepeatablePromotions& Promotions);
    TArticleSubstitudes& GetSubstitudes(); // read when somebody first asks for them
    std::optional<TPromotionTerms> GetPromotionForDate(const QDateTime& Moment) const;

    // Into the first free place; false when it has that one already, or another article does, which the user
    // is told.
    bool AddBarcode(const QString& Text);

    double GetGroupDefaultDiscount() const;
    double GetGroupDefaultNZOKDiscount() const;
    double GetGroupCardDiscount() const;
    double GetCustomerGroupDiscount(int CustomerGroupID) const;
    QString GetShelfName() const;
    QString GetNZOKShelfName() const;

    // Nobody may move an article while it is counted, or when the chain has locked it.
    bool IsBlockedByInventory(TDeliveryKind Store) const { return IsArticleBlockedByInventory(ID(), Store); }
    static bool IsArticleBlockedByInventory(int ID, TDeliveryKind Store);
    bool IsCentralLocked() const;
    bool HasFundMaxPrice() const; // the fund's maximum may bind medicines only

    void WriteToStream(TDVWriter& Writer) const override;
    void ReadFromStream(TDVReader& Reader) override;

protected:
    const TRecordTable& Table() const override;
    void Store() override;
    void Remove() override;
    void StoreOwnDecisions() override; // in which measures it is sold freely
    TCentralRecord CentralRecord() const override;
    bool AreNamePropertiesIdentical(const TNomenklatureObject& Other) const override;

private:
    bool EditCard(bool DrugReferenceMode);
    void KeepReserves(const TArticleMeasures& Old);
    void LoadOwned();
    void StoreMeasures();
    void MoveLots(const char* DeliveryTypes, int ShelfID);
    void StoreSupplierMeasures();
    void StoreFundData();
    void OwnedIsStored();

    TArticleMeasures FMeasures;
    bool FMeasuresChanged = false;
    TBlockedForDirectSaleMeasures FBlocked;
    TSupplierAutoDeliveryMeasures FSupplierMeasures;
    bool FWeeklyChanged = false; // the promotions that come back
    // What hangs on the article in tables of its own, as it was loaded: only changes are written.
    struct {
        TBlockedForDirectSaleMeasures Blocked;
        TSupplierAutoDeliveryMeasures SupplierMeasures;
        bool HasNZOKData = false;
        TArticleMeasures Measures;
    } FStored;
    std::unique_ptr<TArticleSubstitudes> FSubstitudes;
    Currency FLastSalePrice;
    int FPeriodID = -1;
    bool FMoveLots = false; // to the article's new shelf, when it is saved
    bool FMoveNZOKLots = false;
};

// Articles with all that their record keeps; conditions may follow on A, N (the fund) and I (further
// information).
extern const char SelectArticles[];

bool IsArticleCentralLocked(int ArticleID);
