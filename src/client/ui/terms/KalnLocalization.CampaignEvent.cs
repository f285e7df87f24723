/*
 * Puts the texts of campaign events on labels by handing Localize.Show a term and the values of
 * its named parameters. The methods that return a string give a term, which can be shown or passed
 * on as a parameter, as GetDifficultyLocaTerm does for the battle titles. Hero and rarity names
 * come from Units and Ui, mostly as terms too. No state is kept here, only labels are changed.
 * BattleUnitDeploymentHud_CampaignRequiredUnits and Deploy_Borrowed_Tooltip set the hero names on
 * the label first and call Show last.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class CampaignEvent
    {
        /// <summary>The greatest number of heroes in one sentence.</summary>
        private const int MostNamed = 3;

        public static void WhereToFind_Description_Rewards(Localize label) => label.Show("CampaignEvents/Ce_whereToFind_rewards_description");
        public static void WhereToFind_Title_Crates(Localize label) => label.Show("CampaignEvents/Ce_whereToFind_crates_title");
        public static void WhereToFind_Description_Crates(Localize label) => label.Show("CampaignEvents/Ce_whereToFind_crates_description");
        public static void Deploy_BorrowedUnitHasNoEffect_Flyout(Localize label) => label.Show("CampaignEvents/Ce_Deploy_BorrowedUnitHasNoEffect_Flyout");
        public static void MilestoneReward_Tooltip_Header_StandardRewards(Localize label) => label.Show("CampaignEvents/Ce_Deploy_MilestoneReward_Tooltip_Header_StandardRewards");
        public static void MilestoneReward_Tooltip_Header_ExtremisRewards(Localize label) => label.Show("CampaignEvents/Ce_Deploy_MilestoneReward_Tooltip_Header_ExtremisRewards");
        public static void MilestoneReward_Tooltip_Description_Standard(Localize label) => label.Show("CampaignEvents/Ce_Deploy_MilestoneReward_Tooltip_Description_Standard");
        public static void MilestoneReward_Tooltip_Description_Extremis(Localize label) => label.Show("CampaignEvents/Ce_Deploy_MilestoneReward_Tooltip_Description_Extremis");
        /// <summary>
        /// The id becomes the end of the term unchanged, so a new campaign needs a text under
        /// exactly that name.
        /// </summary>
        public static string GetCampaignEventTitleTerm(string eventCampaignId) => $"CampaignEvents/Ce_Campaign_Title_{eventCampaignId}";
        /// <summary>
        /// Leading zeros are cut from the battle id, so "007" appears as "7"; an id of zeros alone
        /// would leave an empty index. The difficulty is passed as a term.
        /// </summary>
        public static void WhereToFind_Title_Rewards(Localize label, string battleId, CampaignEventDifficultyMode difficultyMode) =>
            label.Show("CampaignEvents/Ce_whereToFind_rewards_title", ("BATTLE_INDEX", battleId.TrimStart('0')), ("DIFFICULTY_MODE", GetDifficultyLocaTerm(difficultyMode)));

        /// <summary>
        /// Gives a term, not finished text. A mode without its own arm falls back to the general
        /// "not implemented yet" text instead of throwing, so a new mode has to be added here to
        /// get a name.
        /// </summary>
        public static string GetDifficultyLocaTerm(CampaignEventDifficultyMode difficultyMode) =>
            difficultyMode switch { CampaignEventDifficultyMode.Standard => "CampaignEvents/Ce_Difficulty_Mode_Standard", CampaignEventDifficultyMode.Extremis => "CampaignEvents/Ce_Difficulty_Mode_Extremis",
                _ => "MissionQuickLinks/Screen_NotImplementedYet" };

        public static void Title(Localize label, string eventCampaignId) => label.Show(GetCampaignEventTitleTerm(eventCampaignId));
        /// <summary>
        /// Shows the same term as GuildWars.GameModeButton_Locked, so a change to that text is seen
        /// in both game modes.
        /// </summary>
        public static void GameModeButton_Locked(Localize label, int level) =>
            label.Show("UI/GuildWars_GameModeButton_Status_UnlockCondition", ("LEVEL", level));

        /// <summary>
        /// AMOUNT is the base value of the points config, while TRIES is the greatest number of
        /// tokens.
        /// </summary>
        public static void CampaignTokens(Localize title, Localize description, int maxTokenAmount, CampaignEventsProgressPointsConfigEntryDto pointsConfig)
        {
            title.Show("CampaignEvents/Ce_BPP_Tooltip_Title");
            description.Show("CampaignEvents/Ce_BPP_Tooltip_Description", ("AMOUNT", pointsConfig.@base), ("TRIES", maxTokenAmount));
        }

        /// <summary>
        /// The value of MEDALS is itself a term, not a finished word.
        /// </summary>
        public static void MilestoneReward_Tooltip_Subheader(Localize label) =>
            label.Show("CampaignEvents/Ce_Deploy_MilestoneReward_Tooltip_Subheader", ("MEDALS", "CampaignEvents/Ce_Deploy_Medal_Title_Medal"));

        /// <summary>Writes how many points a medal brings.</summary>
        public static void MilestoneReward_Tooltip_Medal(Localize label, Medal medal, CampaignEventsProgressPointsConfigEntryDto pointsConfig)
        {
            // The nullable result separates "no such medal" from a medal that brings 0 points: 0
            // is still shown, null is not.
            var points = medal switch { Medal.Bronze => pointsConfig.bronze, Medal.Silver => pointsConfig.silver, Medal.Gold => pointsConfig.gold, _ => (int?)null };
            // The name of the enum member ends the term, so Medal.Silver shows the text ending in
            // "Tooltip_Silver". Renaming a member would break the link. For another medal the
            // label keeps what it had.
            if (points is { } amount) label.Show($"CampaignEvents/Ce_Deploy_MilestoneReward_Tooltip_{medal}", ("AMOUNT", amount));
        }

        /// <param name="medals">The number of medals that the player has won.</param>
        /// <param name="maxMedals">The number of all medals.</param>
        public static void CampaignSelectionMedalTooltip(Localize description, IReadOnlyDictionary<Medal, int> medals, IReadOnlyDictionary<Medal, int> maxMedals) => description.Show(
            "CampaignEvents/Ce_SelectionScreen_ProgressWidget_Tooltip_Milestones", ("AMOUNT_BRONZE", maxMedals[Medal.Bronze]), ("AMOUNT_SILVER", maxMedals[Medal.Silver]),
            ("AMOUNT_GOLD", maxMedals[Medal.Gold]), ("OWNED_AMOUNT_BRONZE", medals[Medal.Bronze]), ("OWNED_AMOUNT_SILVER", medals[Medal.Silver]), ("OWNED_AMOUNT_GOLD", medals[Medal.Gold]));

        /// <summary>
        /// The index loses its leading zeros as in WhereToFind_Title_Rewards: battle "012" is
        /// titled 12.
        /// </summary>
        public static void BattlePreviewPopup_Title(Localize label, string battleId, CampaignEventDifficultyMode difficultyMode) =>
            label.Show("CampaignEvents/Ce_BPP_Title", ("DIFFICULTY_MODE", GetDifficultyLocaTerm(difficultyMode)), ("BATTLE_INDEX", battleId.TrimStart('0')));
        public static void BattlePreviewPopup_ChallengeTitle(Localize label, string battleId) =>
            label.Show("CampaignEvents/Ce_BPP_Title_Challenge", ("BATTLE_INDEX", battleId.TrimStart('0')));
        public static void BattlePreviewPopup_BossTitle(Localize label, string bossUnitId) =>
            label.Show("CampaignEvents/Ce_BPP_Title_Boss", ("BOSS_NAME", Units.UnitShortNameTerm(bossUnitId)));
        public static void RarityLabelTooltipDescription(Localize label, UnitRarity rarity) =>
            label.Show("CampaignEvents/Ce_Rarity_Label_Tooltip_Description", ("RARITY", Units.ColouredRarityNameTerm(rarity)));

        public static void LightningVictory(Localize title, Localize description, int turnsNeededForLightningVictory, int points)
        {
            title.Show("CampaignEvents/Ce_BPP_Tooltip_LV_Header");
            description.Show("CampaignEvents/Ce_BPP_Tooltip_LV_Description", ("ROUNDS", turnsNeededForLightningVictory), ("AMOUNT", points));
        }

        /// <summary>Writes which heroes the extremis road requires.</summary>
        public static void UnlockCondition(Localize title, Localize description, IReadOnlyList<string> requiredUnits)
        {
            title.Show("CampaignEvents/Ce_Banner_UnlockCondition_Label");
            WhoIsNeeded(description, requiredUnits);
        }

        /// <summary>
        /// Builds one parameter for each hero, numbered from 1: two units give HERO_NAME_1 and
        /// HERO_NAME_2 in the order of the list. An empty list gives no parameters.
        /// </summary>
        public static void WhoIsNeeded(Localize label, IReadOnlyList<string> requiredUnits) =>
            label.Show("CampaignEvents/Ce_Banner_UnlockCondition_Tooltip", [.. requiredUnits.Select((unit, i) => ($"HERO_NAME_{i + 1}", (object?)Units.UnitShortNameTerm(unit)))]);

        /// <summary>Writes which heroes have to fight, and the rarity at which they are capped.</summary>
        public static void BattleUnitDeploymentHud_CampaignRequiredUnits(Localize label, IReadOnlyList<string> units, Rarity rarity)
        {
            // Starts with one term for each hero. When there are too many, the list shrinks to two
            // entries: the first joins finished names with commas, since several terms in one
            // string could not be looked up, and the second stays the term of the last hero. Five
            // heroes A to E become "A, B, C, D" and the term of E.
            List<string> names = [.. units.Select(Units.UnitShortNameTerm)];
            // If there are more heroes than the text has parameters for, the first parameter contains several.
            if (names.Count > MostNamed) names = [string.Join(", ", units.SkipLast(1).Select(Units.UnitShortName)), names[^1]];
            // Parameters count from 1, so names[0] goes to UNIT1. This has to run after the
            // shortening above, or UNIT1 would hold just the first hero.
            for (var i = 0; i < names.Count; i++) label.SetParameter($"UNIT{i + 1}", names[i]);
            // The count of entries left picks the sentence: one hero uses the plain term, two use
            // "_2", three use "_3", and four or more use "_2" again because they were joined into
            // two.
            label.Show("CampaignEvents/Ce_Deploy_IntroText" + (names.Count == 1 ? "" : $"_{names.Count}"), ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        }

        public static void BattlEndScreen_BonusOfferSource(Localize label, string? bonusOfferTitleTerm) =>
            label.Show("CampaignEvents/Ce_BES_Tooltip_Info_BonusOffer_description_Info", ("OFFER_NAME", bonusOfferTitleTerm));
        public static void ECBonusLabel(Localize label, int bonusPoints) =>
            label.Show("CampaignEvents/Ce_Screen_BonusPayoutInfo_Label", ("AMOUNT", bonusPoints));
        public static void SelectionScreenStat(Localize label, int stat, int maxStat) =>
            label.Show("UI/BattleHUD_Tooltip_Stat_Info", ("CURRENT_STAT", stat), ("MAX_STAT", maxStat));
        public static void CampaignSelectionConfirmationSubtitle(Localize subTitle, int ownedUnits, int requiredUnitsCount) =>
            subTitle.Show("CampaignEvents/Ce_ConfirmPopup_Subheadline", ("OWNED_AMOUNT", ownedUnits), ("AMOUNT", requiredUnitsCount));

        public static void Deploy_Borrowed_Tooltip(Localize title, Localize description, Rarity rarity, IReadOnlyList<string> requiredUnits)
        {
            title.Show("CampaignEvents/Ce_Deploy_BorrowCharacter_Title");
            // The heroes are numbered from 1 and set before Show, which then adds only the rarity.
            for (var i = 0; i < requiredUnits.Count; i++) description.SetParameter($"HERO_NAME_{i + 1}", Units.UnitShortNameTerm(requiredUnits[i]));
            description.Show("CampaignEvents/Ce_Deploy_BorrowCharacter_Description", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        }

        /// <summary>
        /// The header is the one of the battle end screen, but the description belongs to the "BPP"
        /// terms, so the two are edited in different places.
        /// </summary>
        public static void PayoutBonusLabelTooltip(Localize title, Localize description, int bonusAmount)
        {
            title.Show("CampaignEvents/Ce_BES_Tooltip_Info_BonusOffer_header");
            description.Show("CampaignEvents/Ce_BPP_Tooltip_Info_BonusOffer", ("AMOUNT", bonusAmount));
        }
    }
}
