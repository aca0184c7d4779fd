#include "Platform/values/Published.h"
#include "Platform/values/Currency.h"

#include <QMetaProperty>

#include <gtest/gtest.h>

class TPublishedSample : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(QString, NAME)
    PUBLISHED(Currency, PRICE, 3)
    PUBLISHED_WITH_RULE(int, COUNT, 1)
    void SetCOUNT(int Value) { Publish(FCOUNT, qMax(Value, 0)); }
};

TEST(Published, PropertiesAreReadAndWrittenByName)
{
    TPublishedSample Sample;
    EXPECT_EQ(Sample.property("PRICE").value<Currency>(), Currency(3));
    Sample.setProperty("PRICE", Currency(3));
    EXPECT_FALSE(Sample.IsModified());
    Sample.setProperty("COUNT", -5);
    Sample.setProperty("PRICE", 2.5);
    EXPECT_TRUE(Sample.IsModified());
    EXPECT_EQ(Sample.COUNT(), 0);
    EXPECT_EQ(Sample.PRICE(), Currency(2.5));
    EXPECT_EQ(Sample.metaObject()->property(Sample.metaObject()->propertyOffset()).name(),
              QByteArray("NAME"));
}

#include "PublishedTest.moc"
