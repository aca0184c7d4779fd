#pragma once

// What the shared product list spares the pharmacy to type
// in. Each answers how many records it has made or linked.

int MatchSharedProducts(); // articles with products, by the fund's codes and then by barcodes
int AddSharedProducers();
int AddSharedArticles(); // of all products that no article is linked with; the user may stop it
int AddSharedSupplierCodes();
