#pragma once

class TCentralDelivery;

// A package also brings the shelves, groups and producers of the pharmacy that made it. One of ours is the
// same when it has the same name, and a shelf when its description is the same, too.
enum class EMasterData { Shelf, ArticleGroup, Producer };

// Gives the delivery's articles what they have there. A shelf that is missing here is made, and the lots in
// stock may move to it; whatever else is missing stays as it is.
void FixMasterData(EMasterData Which, TCentralDelivery& Delivery, bool MoveStock = false);

// Makes what the package has and the pharmacy lacks, and answers how many. Where master data is the chain's
// server's, it is asked to.
int AddMissingMasterData(EMasterData Which, int ImportDataID);
