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

// Measures in which an article can't be sold freely, by the IDs of their names.
struct TBlockedForDirectSaleMeasures : QSet<int> {
    using QSet<int>::QSet;
    bool IsBlocked(int MeasureNameID) const { return contains(MeasureNameID); }
};

// The measure in which each supplier's files count an article: the ID of its name, by supplier.
using TSupplierAutoDeliveryMeasures = QMap<int, int>;

// Anything that the pharmacy sells: names, barcodes, prices and their limits, what the health fund says about
// it, its measures, promotions and substitutes. The properties are called like the columns that keep them.
//
//     TArticle Article;
//     if (Article.Load(FindArticleIDByBarcode(Barcode)))
//         Line.Take(Article, Article.GetPromotionForDate(N18Now()));
//
// Edit and AddNew show it in its window, and store it.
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
    PUBLISHED_WITH_RULE(int, DRUG_TYPE_ID) // the form that a controlled drug needs; 0 for other articles
    PUBLISHED(bool, WITH_PRESCRIPTION_ONLY)
    PUBLISHED(QString, GENERICA)
    PUBLISHED(QString, ACTIVE_QUANTITY)
    PUBLISHED(QString, ATC_CODE)
    PUBLISHED(bool, EMVS_PRODUCT) // packs of the article are verified

    PUBLISHED(Currency, BASE_PRICE) // the ministry's price
    PUBLISHED(bool, IS_MINISTRY_PRICE)
    PUBLISHED(Currency, DIRECT_SALE_MAX_PRICE) // 0 for no limit, as in the following ones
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

    // These follow from the other properties.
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
    void SetADDITIONAL_INFO(const QString& Value);      // also decides whether there is anything to show
    bool IS_DRUG() const { return DRUG_TYPE_ID() > 0; } // the article is a controlled drug
    int VATLevel() const; // the VAT rate's number on the fiscal device; -1 when it has none
    void SetVATLevel(int ID);
    Currency DeliveryPriceLimit() const;
    Currency LAST_DELIVERY_ITEM_SALE_PRICE() const { return FLastSalePrice; }

    bool Load(int ID) override;
    bool LoadByID(int ID) { return Load(ID); }
    bool FindByText(const QString& Text, const TArticleConditions& Of = {}); // like FindArticleIDByText
    bool LoadForNHIFDate(int ID, QDate Date);           // loads the fund's data of that date, too
    void LoadFromDataSet(const TDataSet& Row) override; // reads a row of SelectArticles
    void Assign(const TNomenklatureObject& Other) override;

    // These three find an article among those that the fund pays for with a disease, and load its data of
    // that date. The first goes by a typed text, the second lets the user choose from the stock, the third
    // from the stock of the same substance. They raise when the article may not be moved now.
    bool FindForNZOKSaleOnDate(const QString& Text, const QString& DiseaseCode, QDate Date);
    bool SelectInStockForDiseaseOnDate(const QString& DiseaseCode, QDate Date);
    bool SelectNZOKStockForDiseaseOnDate(const QString& DiseaseCode, const QString& Text, QDate Date);
    bool SelectInStock(); // lets the user choose among all that the fund pays for, whatever the disease
    bool IsNZOKInactiveAfterDate() const; // the fund has withdrawn it from prescriptions after a date

    QString DisplayName() const override { return CYR_NAME(); }
    int TextLength(const QString& Property) const override;
    bool NameExists() const override;
    QString Validate() override;
    bool ConfirmDeactivation(bool WasSalable);
    bool IsModified() const;
    void Save(bool AskUser = true) override;
    bool HasNZOKData() const { return !NZOK_CODE().isEmpty(); }

    // The fund's period to which the article's data belongs; -1 for the present one.
    int NHIF_PERIOD_ID() const { return FPeriodID; }
    QString PeriodText() const;

    // Makes it a new article with a pack as its measure. A factor above 1 adds the atomic measure.
    void MakeNew(int AtomicFactor = 1, const QString& AtomicMeasureName = {});

    // These show the article's window and store the article. False when the user gave up. An article that
    // can't be stored opens again as it was typed, also when Check has refused it.
    bool Edit(bool DrugReferenceMode = false);
    bool AddNew(int AtomicFactor = 1, const QString& AtomicMeasureName = {},
                const std::function<void()>& Check = {});

    const TArticleMeasures& Measures() const { return FMeasures; }
    void SetMeasures(TArticleMeasures Measures); // the largest factor is the atomic one
    bool HasAtomicMeasure() const { return FindAtomicMeasure(FMeasures) != nullptr; }
    int AtomicMeasureID() const;
    int AtomicMeasureFactor() const; // atomic units in a pack
    QString AtomicMeasureName() const;
    int PackMeasureID() const;
    int GetMeasureNameID(int MeasureID) const; // -1 when the article doesn't have this measure
    int GetFirstDirectSaleMeasure() const;                       // -1 when all are blocked
    int GetAutoDeliveryMeasureForSupplier(int SupplierID) const; // used in the supplier's files

    const TBlockedForDirectSaleMeasures& BlockedForDirectSale() const { return FBlocked; }
    void SetBlockedForDirectSale(const TBlockedForDirectSaleMeasures& Blocked);
    const TSupplierAutoDeliveryMeasures& SupplierAutoDeliveryMeasures() const { return FSupplierMeasures; }
    void SetSupplierAutoDeliveryMeasures(const TSupplierAutoDeliveryMeasures& Measures);

    TArticlePromotions Promotions;
    TArticleRepeatablePromotions RepeatablePromotions;
    void SetRepeatablePromotions(const TArticleRepeatablePromotions& Promotions);
    TArticleSubstitudes& GetSubstitudes(); // reads them at the first call
    std::optional<TPromotionTerms> GetPromotionForDate(const QDateTime& Moment) const;

    // Puts a barcode into the first free place. False when the article has it already, or when another one
    // does, which the user is told.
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
    bool HasFundMaxPrice() const; // the fund's maximum may apply to medicines only

    void WriteToStream(TDVWriter& Writer) const override;
    void ReadFromStream(TDVReader& Reader) override;

protected:
    const TRecordTable& Table() const override;
    void Store() override;
    void Remove() override;
    void StoreOwnDecisions() override; // stores in which measures the article is sold freely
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
    bool FWeeklyChanged = false; // the repeatable promotions have changed
    // What other tables hold of the article, as it was loaded. Only changes of that are written.
    struct {
        TBlockedForDirectSaleMeasures Blocked;
        TSupplierAutoDeliveryMeasures SupplierMeasures;
        bool HasNZOKData = false;
        TArticleMeasures Measures;
    } FStored;
    std::unique_ptr<TArticleSubstitudes> FSubstitudes;
    Currency FLastSalePrice;
    int FPeriodID = -1;
    bool FMoveLots = false; // moves the lots to the article's new shelf when it is saved
    bool FMoveNZOKLots = false;
};

// Selects articles with all that their record keeps. Conditions
// may follow on A, N (the fund) and I (further information).
extern const char SelectArticles[];

bool IsArticleCentralLocked(int ArticleID);
