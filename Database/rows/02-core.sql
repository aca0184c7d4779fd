-- One row, from which values without a table are selected.
INSERT INTO DUMMY (ID) VALUES (1);

-- Application locks and what each guards.
INSERT INTO LOCKS (ID) VALUES ( 1);  -- sales
INSERT INTO LOCKS (ID) VALUES ( 2);  -- quantities of lots
INSERT INTO LOCKS (ID) VALUES ( 3);  -- issue and correction documents
INSERT INTO LOCKS (ID) VALUES ( 4);  -- articles
INSERT INTO LOCKS (ID) VALUES ( 5);  -- credit notes, consignment reports
INSERT INTO LOCKS (ID) VALUES ( 6);  -- inventories
INSERT INTO LOCKS (ID) VALUES ( 7);  -- refused sales
INSERT INTO LOCKS (ID) VALUES ( 8);  -- consignment reports
INSERT INTO LOCKS (ID) VALUES ( 9);  -- changes of sale prices
INSERT INTO LOCKS (ID) VALUES (10);
INSERT INTO LOCKS (ID) VALUES (11);
INSERT INTO LOCKS (ID) VALUES (12);  -- named settings, the N-18 auditor
INSERT INTO LOCKS (ID) VALUES (13);  -- the distributor's catalogue
INSERT INTO LOCKS (ID) VALUES (14);  -- patients' protocols
INSERT INTO LOCKS (ID) VALUES (15);  -- prescription blanks
INSERT INTO LOCKS (ID) VALUES (16);  -- requests for changed nomenclatures
INSERT INTO LOCKS (ID) VALUES (17);  -- patients' booklets
INSERT INTO LOCKS (ID) VALUES (18);  -- documents that move stock; taken last
INSERT INTO LOCKS (ID) VALUES (19);  -- barcodes, NHIS records
INSERT INTO LOCKS (ID) VALUES (20);  -- verification: packs
INSERT INTO LOCKS (ID) VALUES (21);  -- verification: lines of any document
INSERT INTO LOCKS (ID) VALUES (22);  -- verification: delivery lines
INSERT INTO LOCKS (ID) VALUES (23);  -- verification: bulk operations
INSERT INTO LOCKS (ID) VALUES (24);  -- verification: sale lines
INSERT INTO LOCKS (ID) VALUES (25);  -- verification: issue lines
INSERT INTO LOCKS (ID) VALUES (26);  -- verification: credit note lines
INSERT INTO LOCKS (ID) VALUES (27);  -- verification: second stage of bulk operations
INSERT INTO LOCKS (ID) VALUES (28);  -- fiscal devices
INSERT INTO LOCKS (ID) VALUES (29);  -- workstations
INSERT INTO LOCKS (ID) VALUES (30);  -- employee positions
INSERT INTO LOCKS (ID) VALUES (31);  -- log of abandoned sales
INSERT INTO LOCKS (ID) VALUES (32);  -- patches of the maker
INSERT INTO LOCKS (ID) VALUES (33);  -- orders to suppliers
INSERT INTO LOCKS (ID) VALUES (34);  -- reports to the drug agency
INSERT INTO LOCKS (ID) VALUES (35);  -- products of the Pfizer programme
INSERT INTO LOCKS (ID) VALUES (36);  -- products of the Merz programme
