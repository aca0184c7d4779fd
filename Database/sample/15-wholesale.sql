-- A pharmacy that buys wholesale. Its window opens once the settings say that this one works as a wholesaler.

INSERT INTO CUSTOMER (ID, NAME, ADDRESS, DISCOUNT, SOCIAL_STATUS, NUMBER_OF_CHILDREN, DIAGNOSIS, DESCRIPTION)
    VALUES (NEXT VALUE FOR CUSTOMER_ID, 'Аптека Липовец ЕООД', 'Елин Пелин, ул. Чешмяна 2', 10, '', '', '', '');
INSERT INTO INVOICE (ID, COMPANY_NAME, COMPANY_ADDRESS, BULSTAT, VAT_ID, MOL, RECIPIENT_NAME)
    VALUES (GEN_ID(CUSTOMER_ID, 0), 'Аптека Липовец ЕООД', 'Елин Пелин, ул. Чешмяна 2', '999900187', 'BG999900187',
            'Десислава Горанчева', 'Десислава Горанчева');
INSERT INTO CUSTOMER_ADD (
    ID, IS_VETERAN, IS_INNER_CUSTOMER, CUSTOMER_TYPE_ID, CUSTOMER_GROUP_ID, EMAIL_ACCOUNT,
    GDPR_AGREEMENT, GDPR_MODIFIER, GDPR_MODIFY_DATE)
    VALUES (GEN_ID(CUSTOMER_ID, 0), 'F', 'F', 2, 0, 'dostavki@lipovets.example',
            'T', 11, DATEADD(-90 DAY TO CURRENT_TIMESTAMP));
