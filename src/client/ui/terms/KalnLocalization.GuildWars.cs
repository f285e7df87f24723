/*
 * Writes the texts of guild wars: zones, phases, scores, rewards, flyouts and the log of a war.
 * Names pass through two helpers, Somebody for players and WarZoneNameTerm for zones, which supply
 * a term when the name is missing. For the log, ActivityMessage turns an entry into an action that
 * writes it later; the action looks up the players' names only when it runs, then calls the method
 * for that kind of entry, which ends in Log. Some methods return a term and others finished text
 * from HudTexts, so callers must not mix them up. No state is kept.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    // What depends on more than numbers and names
    public static class GuildWars
    {
        /// <summary>
        /// A term, not finished text: whoever uses it still has to show it or look it up. The same
        /// holds for LoadingBattle.
        /// </summary>
        public const string WarZone_Claim_InProgress_Term = "UI/GuildWars_WarZone_Claim_InProgress";
        public static void WarZoneDestroyed(Localize label) => label.Show("UI/GuildWars_WarZone_Destroyed");
        public static void WarZoneHidden(Localize label) => label.Show("UI/GuildWars_WarZone_Hidden");
        public static void NotEnlistedBanner(Localize label) => label.Show("UI/GuildWars_GameModeButton_Status_NotEnlisted");
        public static void NotParticipationBanner(Localize label) => label.Show("UI/GuildWars_GameModeButton_Status_NoParticipation");
        public static void BattlefieldSelection_Info_Tooltip_Multiplier_Title(Localize label) => label.Show("UI/GuildWars_BattlefieldSelection_Info_Tooltip_Multiplier_Title");
        public static void BattlefieldSelection_Info_Tooltip_Guilds_Title(Localize label) => label.Show("UI/GuildWars_BattlefieldSelection_Info_Tooltip_Guilds_Title");
        public static void Buff_Tooltip_Title_Source(Localize label) => label.Show("UI/GuildWars_Buff_Tooltip_Title_Source");
        public static void Buff_Tooltip_Title_Active(Localize label) => label.Show("UI/GuildWars_Buff_Tooltip_Title_Active");
        public static void Buff_Tooltip_Subtitle_Sources(Localize label) => label.Show("UI/GuildWars_Buff_Tooltip_Subtitle_Sources");
        public static void WelcomePopup_ContinueButton_Welcome(Localize label) => label.Show("UI/GuildWars_WelcomePopup_ContinueButton_Welcome");
        public static void WelcomePopup_ContinueButton_Ineligible(Localize label) => label.Show("UI/GuildWars_WelcomePopup_ContinueButton_Ineligible");
        public static void WelcomePopup_NotEligable_Condition3_Tooltip(Localize label) => label.Show("UI/GuildWars_WelcomePopup_NotEligable_Condition3_Tooltip");
        public static void DeploymentHud_ExhaustedUnitClicked_Flyout(Localize label) => label.Show("UI/GuildWars_DeploymentHud_ExhaustedUnitClicked_Flyout");
        public static void WarZone_LineupScore_Breakdown_Tooltip_Title(Localize label) => label.Show("UI/GuildWars_WarZone_LineupScore_Breakdown_Tooltip_Title");
        public static void AttackFailed_OtherPlayer(Localize label) => label.Show("UI/GuildWars_AttackFailed_OtherPlayer");
        public static void Flyout_OutOfAttemps(Localize label) => label.Show("UI/GuildWars_Flyout_OutOfAttemps");
        public static void Flyout_NotEnlisted(Localize label) => label.Show("UI/GuildWars_Flyout_NotEnlisted");
        public static void Flyout_OutOfTime(Localize label) => label.Show("UI/GuildWars_Flyout_OutOfTime");
        public static void Flyout_AllUnitsExhausted(Localize label) => label.Show("UI/GuildWars_Flyout_AllUnitsExhausted");
        public static void Deploy_Flyout_UnavailableHero(Localize label) => label.Show("UI/GuildWars_Deploy_Flyout_UnavailableHero");
        public const string LoadingBattle = "UI/GuildWars_LoadingBattle";
        public static void BPP_DeploymentRestrictions_Disclaimer(Localize label) => label.Show("UI/GuildWars_BPP_DeploymentRestrictions_Disclaimer");
        public static void BPP_ScoreBreakdown_Tooltip_Top(Localize label) => label.Show("UI/GuildWars_BPP_ScoreBreakdown_Tooltip_Top");
        public static void BES_PowerBreakdownTooltipTitle(Localize label) => label.Show("UI/GuildWars_BES_PowerBreakdownTooltipTitle");
        public static void BES_PowerBreakdownTooltipDescription(Localize label) => label.Show("UI/GuildWars_BES_PowerBreakdownTooltipDescription");
        public static void BES_ScoreBreakdownTooltipTitle(Localize label) => label.Show("UI/GuildWars_BES_ScoreBreakdownTooltipTitle");
        public static void BES_RewardBreakdownTooltipTitle(Localize label) => label.Show("UI/GuildWars_BES_RewardBreakdownTooltipTitle");
        public static void ScoreSystem_Tooltip_Title(Localize label) => label.Show("UI/GuildWars_ScoreSystem_Tooltip_Title");
        /// <summary>
        /// The button names what a press will do, so it reads "disable" while editing is on and
        /// "enable" while it is off.
        /// </summary>
        public static void Defense_EditButton(Localize label, bool isEditModeEnabled) =>
            label.Show(isEditModeEnabled ? "UI/GuildWars_Defense_DisableEdit_Button" : "UI/GuildWars_Defense_EnableEdit_Button");

        /// <summary>One that nobody knows counts as hidden.</summary>
        public static string WarZoneNameTerm(string? warZoneVisualId) => string.IsNullOrEmpty(warZoneVisualId) ? "UI/GuildWars_WarZone_Hidden" : $"UI/GuildWars_WarZone_{warZoneVisualId}";
        /// <summary>
        /// Only the enemy's side leads to an attack; any other affiliation gets the text for
        /// defence.
        /// </summary>
        public static void WarView_GoToAttack_Button(Localize label, FrontLineAffiliation affiliation) =>
            label.Show(affiliation switch { FrontLineAffiliation.Enemy => "UI/GuildWars_WarView_GoToAttack_Button", _ => "UI/GuildWars_WarView_GoToDefense_Button" });
        /// <summary>
        /// The term without an ending is the one for preparation; outside that phase the attack
        /// text is used.
        /// </summary>
        public static void WarZoneView_InfoButton(Localize label, bool isPreparationPhase) =>
            label.Show(isPreparationPhase ? "UI/GuildWars_WarZone_InfoButton" : "UI/GuildWars_WarZone_InfoButton_Attack");
        /// <summary>
        /// The amount is written by Numbers here, while ZoneSlotWidget_Points passes the bare
        /// number and WarZoneWidget_Points uses the format of Resources.
        /// </summary>
        public static void WarZoneView_Points(Localize label, int amount) => label.Show("UI/GuildWars_WarZoneView_Points", ("AMOUNT", Numbers.Write(amount)));
        /// <summary>
        /// Only Occupied has its own message. Any other result, even one that is no error, gives
        /// the generic error, so call it only after a claim has failed.
        /// </summary>
        public static string WarZone_Claim_Error_Term(ClaimWarZoneResult result) =>
            result switch { ClaimWarZoneResult.Occupied => "UI/GuildWars_WarZone_Claim_Occupied", _ => "UI/GuildWars_WarZone_Claim_GenericError" };
        public static void ZoneSlotWidget_Points(Localize label, int amount) => label.Show("UI/GuildWars_SlotWidget_Points", ("AMOUNT", amount));
        /// <summary>
        /// The value is used as the visual id in WarZoneNameTerm, so an empty one shows the text
        /// for a hidden zone.
        /// </summary>
        public static void WarZoneName(Localize label, string warZoneType) => label.Show(WarZoneNameTerm(warZoneType));
        /// <summary>
        /// The term ends in the name of the enum member, so a new tier type needs a text under its
        /// name.
        /// </summary>
        public static string WarZoneTierTypeTerm(WarZoneTierType warZoneTierType) => $"UI/GuildWars_WarZoneTierType_{warZoneTierType}";
        public static void WarZoneTierType(Localize label, WarZoneTierType warZoneTierType) => label.Show(WarZoneTierTypeTerm(warZoneTierType));
        /// <summary>
        /// A missing name does not leave a gap, because Somebody replaces it with the term for an
        /// unknown team.
        /// </summary>
        public static void WarZone_SwitchPlayer(Localize label, string? playerName) =>
            label.Show("UI/GuildWars_WarZone_SwitchPlayer", ("PLAYER_NAME", Somebody(playerName)));
        public static void WarZone_Slot_SwitchPlayer(Localize label, string? playerName) =>
            label.Show("UI/GuildWars_WarZone_Slot_SwitchPlayer", ("PLAYER_NAME", Somebody(playerName)));
        public static void PreparationPhase_EnlistedMembers(Localize label, int enlistedMemberAmount, int maxMemberCount) =>
            label.Show("UI/GuildWars_MainView_Member_OptIn", ("AMOUNT", enlistedMemberAmount), ("MAX_AMOUNT", maxMemberCount));
        public static void BattlefieldSelection_LevelWidget_Level(Localize label, int battlefieldLevel) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Element_Header", ("LEVEL_ID", battlefieldLevel));
        public static void BattlefieldSelection_Zones_Headline(Localize label, int battlefieldLevel) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Header2_1", ("LEVEL_ID", battlefieldLevel));
        public static void BattlefieldSelection_Info_Tooltip_Guilds(Localize label, int amount) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Info_Tooltip_Guilds", ("AMOUNT", amount));
        public static void BattlefieldSelection_LevelWidget_Reward(Localize label, int amount) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Reward_Amount", ("AMOUNT", amount));
        /// <summary>
        /// Both numbers are passed as given; nothing here checks that the enlisted members stay
        /// within the maximum.
        /// </summary>
        public static void BattlefieldSelection_Battlefields_Info(Localize label, int enlistedMembers, int maxMembers) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Header_2", ("ENLISTED_MEMBERS", enlistedMembers), ("TOTAL_MEMBERS", maxMembers));
        /// <summary>
        /// Condtition1 is spelled this way in the term, as in the two conditions that follow. It is
        /// a lookup key, so correcting the spelling only here would lose the text.
        /// </summary>
        public static void BattlefieldSelection_Zones_Condition1(Localize label, int battlefieldEligibilityMinGuildLevel) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Condtition1", ("GUILD_LEVEL", battlefieldEligibilityMinGuildLevel));
        /// <summary>
        /// TOTAL_MEMBERS carries the number of enlisted players that the battlefield demands, not
        /// the size of the guild.
        /// </summary>
        public static void BattlefieldSelection_Zones_Condition2(Localize label, int enlistedMembers, int battlefieldEligibilityMinOptedInPlayers) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Condtition2", ("ENLISTED_MEMBERS", enlistedMembers), ("TOTAL_MEMBERS", battlefieldEligibilityMinOptedInPlayers));
        /// <summary>
        /// AMOUNT is what the guild has and MIN_AMOUNT what it needs; the text is shown whether or
        /// not the condition is met.
        /// </summary>
        public static void BattlefieldSelection_NoWarRequirements_MinGuildMembers(Localize label, int guildMembers, int minGuildMembers) =>
            label.Show("UI/GuildWars_BattlefieldSelection_NoWar_Requirements_MinGuildMembers", ("AMOUNT", guildMembers), ("MIN_AMOUNT", minGuildMembers));
        public static void BattlefieldSelection_NoWarRequirements_MinPlayerLevel(Localize label, int minPlayerLevel) =>
            label.Show("UI/GuildWars_BattlefieldSelection_NoWar_Requirements_MinPlayerLevel", ("PLAYER_LEVEL", minPlayerLevel));
        /// <summary>
        /// The time arrives as finished text and is not updated here, so a running countdown has to
        /// call the method again. This applies to the other methods with formattedTime too.
        /// </summary>
        public static void BattlefieldSelection_NoWar_Description(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_BattlefieldSelection_NoWar_Description", ("TIME", formattedTime));
        /// <summary>
        /// The variant for the war phase has its own term; the caller chooses between them, since
        /// the phase is not passed in.
        /// </summary>
        public static void BattlefieldSelection_NoWar_Description_WarPhase(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_BattlefieldSelection_NoWar_Description_WarPhase", ("TIME", formattedTime));
        public static void BattlefieldSelection_NoWar_Label(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_BattlefieldSelection_NoWar_StartOfWarLabel", ("TIME", formattedTime));
        public static void BattlefieldSelection_NoWar_Label_WarPhase(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_BattlefieldSelection_NoWar_StartOfWarLabel_WarPhase", ("TIME", formattedTime));
        public static void GameModeButton_PhaseChange_WaitingForWar(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_GameModeButton_PhaseChange_WaitingForWar", ("TIME", formattedTime));
        public static void GameModeButton_PhaseChange_WaitingForPreparation(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_GameModeButton_PhaseChange_WaitingForPreparation", ("TIME", formattedTime));
        public static void GameModeButton_PhaseChange_WaitingForSeasonEnd(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_GameModeButton_PhaseChange_WaitingForSeasonEnd", ("TIME", formattedTime));
        /// <summary>
        /// The MainView methods for the phases have other terms than the GameModeButton ones,
        /// though they report the same changes, so a new wording has to be made in both.
        /// </summary>
        public static void MainView_PhaseChange_WaitingForWar(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_WaitingForWar_Disclaimer", ("TIME", formattedTime));
        public static void MainView_PhaseChange_WaitingForPreparation(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_WaitingForPrep_Disclaimer", ("TIME", formattedTime));
        public static void MainView_PhaseChange_WaitingForSeasonEnd(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_WaitingSeasonEnd_Disclaimer", ("TIME", formattedTime));
        public static void MainView_PhaseChange_InbetweenSeasons(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_InbetweenSeasons_Disclaimer", ("TIME", formattedTime));
        public static void GameModeButton_WarEnd(Localize label, string formattedTime) =>
            label.Show("UI/GuildWars_GameModeButton_WarEnd", ("TIME", formattedTime));
        public static void GameModeButton_ReachGuildLevel(Localize label, int level) =>
            label.Show("UI/GuildWars_GameModeButton_Status_ReachGuildLevel", ("LEVEL", level));
        /// <summary>
        /// The campaign event's locked button shows this term as well, with the same LEVEL
        /// parameter.
        /// </summary>
        public static void GameModeButton_Locked(Localize label, int level) =>
            label.Show("UI/GuildWars_GameModeButton_Status_UnlockCondition", ("LEVEL", level));
        /// <summary>
        /// The text for a player who is not enlisted is a call to enlist, not a mere status.
        /// </summary>
        public static void GameModeButton_SeasonRunningLabel(Localize label, bool isEnlisted) =>
            label.Show(isEnlisted ? "UI/GuildWars_GameModeButton_Status_Enlisted" : "UI/GuildWars_GameModeButton_Status_EnlistNow");
        /// <summary>
        /// The enum member's name serves as the ability's id when the name's term is looked up, so
        /// the two must be spelled alike.
        /// </summary>
        public static void GuildWars_Buff_Tooltip_Info_AbilityName(Localize label, TriggeredAbilityType abilityType, int amount) =>
            label.Show("UI/GuildWars_Buff_Tooltip_Info_AbilityName", ("ABILITY", Abilities.GetNameTerm($"{abilityType}")), ("BUFF_AMOUNT", amount));
        /// <summary>
        /// Returns finished text, to be put between sources. It is returned untrimmed, and
        /// whitespace around the separator belongs in the text itself.
        /// </summary>
        public static string Buff_Tooltip_Info_Sources_Separator() => HudTexts.Get("UI/GuildWars_Buff_Tooltip_Info_Sources_Separator_incl_whitespace");

        public static void Buff_Tooltip_Description_Scope(Localize label, WarZoneBuffScope scope)
        {
            // None and values that are not declared have no text, so the label keeps what it had.
            // A caller that reuses labels has to clear or hide them in that case.
            if (scope != WarZoneBuffScope.None && Enum.IsDefined(scope)) label.Show($"UI/GuildWars_Buff_Tooltip_Description_{scope}");
        }

        /// <summary>
        /// The popup's line and its tooltip below use separate terms that differ only by
        /// "_Tooltip", and both get the power level as LEVEL.
        /// </summary>
        public static void WelcomePopup_NotEligible_PowerLevel(Localize label, int minPowerLevel) =>
            label.Show("UI/GuildWars_WelcomePopup_NotEligable_Condition1", ("LEVEL", minPowerLevel));
        public static void WelcomePopup_NotEligable_Condition1_Tooltip(Localize label, int minPowerLevel) =>
            label.Show("UI/GuildWars_WelcomePopup_NotEligable_Condition1_Tooltip", ("LEVEL", minPowerLevel));
        public static void WelcomePopup_NotEligable_Condition2_Tooltip(Localize label, int minGuildLevel) =>
            label.Show("UI/GuildWars_WelcomePopup_NotEligable_Condition2_Tooltip", ("LEVEL", minGuildLevel));
        public static void Season(Localize label, int season) => label.Show("UI/GuildWars_Season", ("SEASON", season));
        /// <summary>
        /// Guild names are typed by players, so they go through PlayerText instead of being passed
        /// as terms. Unlike Somebody, this has no replacement for a missing name.
        /// </summary>
        public static void WarStatusPopupFriendlyText(Localize label, string? guildName) => label.Show("UI/GuildWars_WarStatusPopup_Friendly_Text", ("TEXT", PlayerText.Of(guildName)));
        public static void WarStatusPopupEnemyText(Localize label, string? guildName) => label.Show("UI/GuildWars_WarStatusPopup_Enemy_Text", ("TEXT", PlayerText.Of(guildName)));
        public static void DeploymentHud_Description(Localize label, Rarity rarity) =>
            label.Show("UI/GuildWars_DeploymentHud_Description", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        public static void GuildWars_Deploy_Rarity(Localize label, Rarity rarity) =>
            label.Show("UI/GuildWars_Deploy_Rarity", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        public static void WarZone_LineupScore_Breakdown_Tooltip_Info(Localize label, int attackAmount) =>
            label.Show("UI/GuildWars_WarZone_LineupScore_Breakdown_Tooltip_Info", ("AMOUNT", attackAmount));
        public static void WarZone_Score_Breakdown_Tooltip(Localize label, int minPoints, int maxPoints) =>
            label.Show("UI/GuildWars_WarZone_Score_Breakdown_Tooltip", ("MIN_POINTS_ZONE", minPoints), ("MAX_POINTS_ZONE", maxPoints));
        public static void AttackingPlayer_Tooltip(Localize label, string? playerName) =>
            label.Show("UI/GuildWars_AttackingPlayer_Tooltip", ("PLAYER_NAME", Somebody(playerName)));
        public static void Flyout_OtherPlayer(Localize label, string? playerName) =>
            label.Show("UI/GuildWars_Flyout_OtherPlayer", ("PLAYER_NAME", Somebody(playerName)));
        /// <summary>
        /// Looks up the same term that Somebody returns for a missing name, but gives the finished
        /// text.
        /// </summary>
        public static string UnknownTeamName() => HudTexts.Get("UI/GuildWars_Team_Unknown");
        public static void InBattleHud_Timer(Localize label, string formattedTime) => label.Show("UI/GuildWars_InBattleHud_Timer", ("TIME", formattedTime));
        public static void BES_PowerBreakdownTooltip_PrevPower(Localize label, int previousPower) =>
            label.Show("UI/GuildWars_BES_PowerBreakdownTooltip_PrevPower", ("POWER", previousPower));
        /// <summary>
        /// The total score is divided into a score for each kill, in whole numbers: 100 points for
        /// 3 kills give 33. Math.Max keeps the divisor at 1 or more, so 0 kills show the whole
        /// score and do not throw.
        /// </summary>
        public static void BES_ScoreBreakdownTooltip_UnitElimination(Localize label, int score, int kills) =>
            label.Show("UI/GuildWars_BES_ScoreBreakdownTooltip_UnitElimination", ("SCORE", score / Math.Max(1, kills)), ("KILLS", kills));
        /// <summary>
        /// The attempt is shown as given, with nothing added, so it must already be counted the way
        /// the player should read it.
        /// </summary>
        public static void BES_ScoreBreakdownTooltip_LineUpElimination(Localize label, int score, int attempt, int unitsLost) =>
            label.Show("UI/GuildWars_BES_ScoreBreakdownTooltip_LineUpElimination", ("SCORE", score), ("ATTEMPT", attempt), ("UNITS_LOST", unitsLost));
        public static void BES_ScoreBreakdownTooltip_FirstLineUpElimination(Localize label, int score) =>
            label.Show("UI/GuildWars_BES_ScoreBreakdownTooltip_FirstLineUpElimination", ("SCORE", score));
        public static void BES_ScoreBreakdownTooltip_WarZoneElimination(Localize label, int score) =>
            label.Show("UI/GuildWars_BES_ScoreBreakdownTooltip_WarZoneElimination", ("SCORE", score));
        public static void BES_ScoreBreakdownTooltip_TotalScore(Localize label, int score) =>
            label.Show("UI/GuildWars_BES_ScoreBreakdownTooltip_TotalScore", ("SCORE", score));
        public static void BES_RewardBreakdownTooltipDescription(Localize label, int unitsKilled, int currencyAmount) =>
            label.Show("UI/GuildWars_BES_RewardBreakdownTooltipDescription", ("UNIT_AMOUNT", unitsKilled), ("CURRENCY_AMOUNT", currencyAmount));
        public static void BES_RewardBreakdownTooltipParticipationDescription(Localize label, int currencyAmount) =>
            label.Show("UI/GuildWars_BES_RewardBreakdownTooltip_ParticipationDescription", ("CURRENCY_AMOUNT", currencyAmount));
        /// <summary>
        /// Here the score for one unit is passed in ready, whereas
        /// BES_ScoreBreakdownTooltip_UnitElimination derives it from a total.
        /// </summary>
        public static void BPP_ScoreBreakdown_Tooltip_KillUnits(Localize label, int unitAmount, int scorePerUnit) =>
            label.Show("UI/GuildWars_BPP_ScoreBreakdown_Tooltip_KillUnits", ("SCORE", scorePerUnit), ("UNIT_AMOUNT", unitAmount));
        public static void BPP_ScoreBreakdown_Tooltip_EliminateLineUp(Localize label, int score) =>
            label.Show("UI/GuildWars_BPP_ScoreBreakdown_Tooltip_EliminateLineUp", ("SCORE", score));
        public static void BPP_GainableScore(Localize label, int score) => label.Show("UI/GuildWars_BPP_GainableScore", ("AMOUNT", score));
        /// <summary>
        /// The title without an ending is the one for a win; only a loss has a suffix.
        /// </summary>
        public static void EndOfWarRewardPopup_Headline(Localize label, bool win) =>
            label.Show(win ? "UI/GuildWars_WarEndRewardPopup_Title" : "UI/GuildWars_WarEndRewardPopup_Title_Lost");
        /// <summary>
        /// The number of the war is shown without adding 1, so it must count from 1.
        /// </summary>
        public static void EndOfWarRewardPopup_RewardHeadline(Localize label, int currentWarNumber, int totalNumOfWar) =>
            label.Show("UI/GuildWars_WarEndRewardPopup_Reward_Title", ("WAR_NUM", currentWarNumber), ("WAR_TOTAL_NUM", totalNumOfWar));
        public static void EndOfWarRewardPopup_FinalScore(Localize label, int finalScore) =>
            label.Show("UI/GuildWars_WarEndRewardPopup_FinalScore", ("SCORE", Numbers.Write(finalScore)));
        public static void WarStatusPopup_ActivityLog_ZoneDestroyedSub(Localize label, int totalAttempts) =>
            label.Show("UI/GuildWars_WarStatus_ActivityMessageZoneDestroyedSub", ("ATTEMPTS", totalAttempts));

        /// <summary>None names a place that nobody has taken; without letters it is somebody who is not known any more.</summary>
        public static string PlayerName(string? name) => name == null ? "UI/GuildWars_Attack_Player_Unoccupied" : Somebody(name);

        public static void BattleEndScreen_PowerChanged(Localize label, int power, int previousPower)
        {
            // Without a change the bare number is enough. Otherwise the difference keeps its sign:
            // a fall from 1000 to 900 passes 900 and -100, and a rise to 1100 passes 1100 and 100.
            if (power == previousPower) label.SetRawText(power);
            else label.Show("UI/GuildWars_BES_PowerChanged", ("AMOUNT", power), ("AMOUNT_CHANGED", power - previousPower));
        }

        /// <param name="slotIndex">From 0.</param>
        public static void BattleEndScreen_EnemySlotIndex(Localize label, int slotIndex) => label.Show("UI/GuildWars_BES_EnemyLineup", ("AMOUNT", slotIndex + 1));

        public static void BattleEndScreen_ScoreAmountText(Localize label, int score) => label.Show("UI/GuildWars_BES_ScoreAmount", ("AMOUNT", score));
        /// <summary>
        /// The value is a percentage already and is not scaled, in contrast to the score
        /// multipliers, which come in hundredths.
        /// </summary>
        public static void AttemptsDebuffDescription(Localize label, int hpReductionPercentage) => label.Show("UI/GuildWars_AttemptsDebuff_Description", ("AMOUNT", hpReductionPercentage));
        public static void AttemptsDebuffInfo(Localize label, int attempts) => label.Show("UI/GuildWars_AttemptsDebuff_Info", ("AMOUNT", attempts));
        public static void BattleEndScreen_RewardAmountText(Localize label, int amount) => label.Show("UI/GuildWars_BES_RewardAmount", ("AMOUNT", amount));
        /// <summary>
        /// Visual id used by Defense_EditMode_Flyout_CannotMoveWarZone when the config or its id is
        /// missing; it gives the term "UI/GuildWars_WarZone_trenches".
        /// </summary>
        private const string UnknownZone = "trenches";

        /// <summary>Where nobody fights it says nothing.</summary>
        public static void MainView_ContinueButton(Localize label, GuildWarsStatus phase, bool claimedZone)
        {
            // Any other phase returns before the label is touched, so an older text stays on it.
            if (phase is not (GuildWarsStatus.War or GuildWarsStatus.Preparation)) return;
            // In war the attack text is always used. In preparation it appears only once a zone is
            // claimed; until then the text for the preparation phase is shown.
            label.Show(phase == GuildWarsStatus.War || claimedZone ? "UI/GuildWars_MainView_Attack_Button" : "UI/GuildWars_MainView_Attack_Button_PrepPhase");
        }

        /// <summary>
        /// The zone's name is looked up here and passed as finished text. A null id is replaced by
        /// UnknownZone, but an empty one is not null and so ends as the hidden zone in
        /// WarZoneNameTerm.
        /// </summary>
        public static void Defense_EditMode_Flyout_CannotMoveWarZone(Localize label, WarZoneConfigDto? config) =>
            label.Show("UI/GuildWars_Defense_EditMode_Flyout_CannotMoveTrenches", ("ZONE_NAME", HudTexts.Get(WarZoneNameTerm(config?.visualId ?? UnknownZone))));
        /// <summary>
        /// Every status other than war and preparation shares the "None" text, so a new status is
        /// shown as no phase until it gets an arm.
        /// </summary>
        public static void Timer_Phase(Localize label, GuildWarsStatus guildWarsStatus) => label.Show(guildWarsStatus switch
        {
            GuildWarsStatus.War => "UI/GuildWars_Timer_Phase_War", GuildWarsStatus.Preparation => "UI/GuildWars_Timer_Phase_Preparation", _ => "UI/GuildWars_Timer_Phase_None",
        });

        /// <summary>
        /// A claimable tab wins over a name, even if both are given.
        /// </summary>
        public static void WarZoneView_Tab_Loca(Localize label, bool isClaimable, string? playerName)
        {
            // A player's name is no term, so it is written as raw text. With neither a claim nor a
            // name the label stays as it was.
            if (isClaimable) label.Show("UI/GuildWars_WarZone_Tab_Claimable");
            else if (playerName != null) label.SetRawText(PlayerText.Of(playerName));
        }

        /// <summary>
        /// Resources.FormatAmount formats the amount, so a change there also changes this widget.
        /// </summary>
        public static void WarZoneWidget_Points(Localize label, int amount) => label.Show("UI/GuildWars_WarZoneWidget_Points", ("AMOUNT", Resources.FormatAmount(amount)));

        public static void BattlefieldStatus(Localize label, int battlefieldLevel)
        {
            // Exactly 0 means that the guild takes no part; any other number is shown as a level.
            if (battlefieldLevel == 0) label.Show("UI/GuildWars_Battlefield_Status_NotParticipating");
            else label.Show("UI/GuildWars_Battlefield_Status_Level", ("LEVEL", battlefieldLevel));
        }

        /// <param name="amount">In hundredths.</param>
        public static void BattlefieldSelection_LevelWidget_ScoreMultiplier(Localize label, int amount) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Multiplier_Amount", ("AMOUNT", amount / 100f));

        /// <inheritdoc cref="BattlefieldSelection_LevelWidget_ScoreMultiplier"/>
        public static void BattlefieldSelection_Info_Tooltip_Multiplier(Localize label, int amount) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Info_Tooltip_Multiplier", ("SCORE_MULTIPLIER", amount / 100f));

        /// <param name="amount">None while it is not known.</param>
        public static void BattlefieldSelection_LevelWidget_Guilds(Localize label, int? amount)
        {
            // A known 0 is shown as a number; only null gives the loading text.
            if (amount is { } guilds) label.Show("UI/GuildWars_BattlefieldSelection_Guilds_Amount", ("AMOUNT", guilds));
            else label.Show("UI/GuildWars_BattlefieldSelection_Guilds_Amount_Loading");
        }

        /// <summary>
        /// The power is cut to whole thousands before it is formatted: 12999 becomes 12, rounded
        /// down so that the condition is not overstated. The parameter is called GUILD_LEVEL
        /// although it carries power, and must match the text.
        /// </summary>
        public static void BattlefieldSelection_Zones_Condition3(Localize label, int guildPower) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Condtition3", ("GUILD_LEVEL", Resources.Thousands_Format(guildPower / 1000, formatAsNumber: true)));

        /// <param name="positionMin">Counted from 0, as the other.</param>
        /// <param name="positionMax">None for all that follow.</param>
        public static void LeaderboardSectionHeadline(Localize label, long positionMin, long? positionMax)
        {
            // Both ends are shifted by 1 for display and are inclusive: 0 and 9 give 1 to 10.
            // Without an end only the start is passed, to a text of its own.
            if (positionMax is { } last) label.Show("UI/GuildWars_Leaderboard_Section_Header", ("RANGE_MIN", positionMin + 1), ("RANGE_MAX", last + 1));
            else label.Show("UI/GuildWars_Leaderboard_Section_Header_Last", ("RANGE_MIN", positionMin + 1));
        }

        /// <param name="enemyRatio">None before there is an enemy.</param>
        public static void WarStatusPopupPowerRatioLabel(Localize label, float friendlyRatio, float? enemyRatio)
        {
            // The own value is built once because both texts need it. MathF.Round sends halves to
            // the nearest even number, so 2.5 becomes 2 and 3.5 becomes 4.
            var own = ("FRIENDLY_POWER", (object)Numbers.Write((long)MathF.Round(friendlyRatio)));
            // An enemy ratio of 0 still counts as an enemy; only null leaves that part out.
            if (enemyRatio is { } enemy) label.Show("UI/GuildWars_WarStatusPopup_Power_Ratio_Label_Friendly_And_Enemy", own, ("ENEMY_POWER", Numbers.Write((long)MathF.Round(enemy))));
            else label.Show("UI/GuildWars_WarStatusPopup_Power_Ratio_Label_Friendly", own);
        }

        /// <summary>
        /// Shares Scores with LineupScore_Breakdown_Tooltip. The two texts differ in their term and
        /// in the name of the parameter for a killed unit, which is why both are passed along.
        /// </summary>
        public static void ScoreSystem_Tooltip_Description(Localize label, GuildWarPossibleScoreBreakDown scores) =>
            Scores(label, scores, "UI/GuildWars_ScoreSystem_Tooltip_Description", "SCORE_FROM_UNITS_KILLED");
        public static void LineupScore_Breakdown_Tooltip(Localize label, GuildWarPossibleScoreBreakDown scores) =>
            Scores(label, scores, "UI/GuildWars_WarZone_LineupScore_Breakdown_Tooltip", "POINTS_PER_KILL");

        /// <summary>
        /// Fills both score tooltips from one breakdown, so a new score needs to be added only
        /// here. The numbers 1 to 6 stand for the six line-up scores, and the first line-up of all
        /// has its own parameter. The spelling "ELEMINATED" is part of the keys that the texts
        /// refer to, so it cannot be changed on this side alone.
        /// </summary>
        private static void Scores(Localize label, GuildWarPossibleScoreBreakDown scores, string term, string ofUnits) => label.Show(
            term, (ofUnits, scores.OneUnitKilled.score), ("SCORE_FOR_LINEUPS_ELEMINATED_1", scores.LineupEliminationScore1.score),
            ("SCORE_FOR_LINEUPS_ELEMINATED_2", scores.LineupEliminationScore2.score), ("SCORE_FOR_LINEUPS_ELEMINATED_3", scores.LineupEliminationScore3.score),
            ("SCORE_FOR_LINEUPS_ELEMINATED_4", scores.LineupEliminationScore4.score), ("SCORE_FOR_LINEUPS_ELEMINATED_5", scores.LineupEliminationScore5.score),
            ("SCORE_FOR_LINEUPS_ELEMINATED_6", scores.LineupEliminationScore6.score), ("MIN_POINTS_ZONE", scores.MinWarZoneScore.score), ("MAX_POINTS_ZONE", scores.MaxWarZoneScore.score),
            ("SCORE_FOR_FIRST_LINEUP_ELEMINATED", scores.FirstLineupEliminationScore.score));

        // The log of a war

        /// <param name="nameOf">Of a player; none for whoever is not known.</param>
        /// <param name="isFriendly">The player's guild did it.</param>
        /// <param name="isLong">For a list that has room.</param>
        /// <returns>None for an entry that nobody understands.</returns>
        public static Action<Localize>? ActivityMessage(AGuildWarActivityLogEntryDto entry, Func<string?, string?> nameOf, bool isFriendly, bool isLong) => entry switch
        {
            PlayerClaimedZoneGuildWarActivityLogEntryDto it => text => WarStatusPopup_ActivityLog_PlayerClaimedZone(text, nameOf(it.userId), it.zone?.visualId, isLong),
            PlayerLeftZoneGuildWarActivityLogEntryDto it => text => WarStatusPopup_ActivityLog_PlayerLeftZone(text, nameOf(it.userId), it.zone?.visualId, isLong),
            PlayerMovedGuildWarActivityLogEntryDto it => text => WarStatusPopup_ActivityLog_PlayerMoved(text, nameOf(it.userId), nameOf(it.movedUserId), it.targetZone?.visualId, isLong),
            BattlefieldSelectedGuildWarActivityLogEntryDto it => text => WarStatusPopup_ActivityLog_BattlefieldSelected(text, nameOf(it.userId), it.battlefieldLevel, isLong),
            MarkTargetGuildWarActivityLogEntryDto it => text => WarStatusPopup_ActivityLog_MarkTarget(text, nameOf(it.userId), it.zone?.visualId, isLong),
            RemoveTargetGuildWarActivityLogEntryDto it => text => WarStatusPopup_ActivityLog_RemoveTarget(text, nameOf(it.userId), isLong),
            ZoneDestroyedGuildWarActivityLogEntryDto it => text => WarStatusPopup_ActivityLog_ZoneDestroyed(text, it.totalAttempts, it.zone?.visualId, isLong),
            // Whoever did it has an entry of their side.
            WipeoutGuildWarActivityLogEntryDto it => text => WarStatusPopup_ActivityLog_Wipeout(text, it.totalAttempts, isLong, isEnemy: !isFriendly),
            BattleFinishedGuildWarActivityLogEntryDto it => text => ActivityLog_BattleFinished(
                text, nameOf(it.attacker?.userId ?? it.userId), it.zone?.visualId, it is { abandoned: false, defender: { } defender } && defender.IsLineupDefeated(), isFriendly),
            _ => null,
        };

        /// <summary>
        /// A claim is logged under the message name "Enlisted". A player or zone that is not known
        /// still gives a complete sentence, through Somebody and WarZoneNameTerm.
        /// </summary>
        public static void WarStatusPopup_ActivityLog_PlayerClaimedZone(Localize label, string? playerName, string? zoneVisualId, bool isLong) =>
            Log(label, "Enlisted", isLong, ("PLAYERNAME", Somebody(playerName)), ("ZONENAME", WarZoneNameTerm(zoneVisualId)));
        /// <summary>
        /// Takes the same parameters as a claim, so the two messages differ only in their term.
        /// </summary>
        public static void WarStatusPopup_ActivityLog_PlayerLeftZone(Localize label, string? playerName, string? zoneVisualId, bool isLong) =>
            Log(label, "LeftZone", isLong, ("PLAYERNAME", Somebody(playerName)), ("ZONENAME", WarZoneNameTerm(zoneVisualId)));
        /// <summary>
        /// Two people are named: LEADERNAME is whoever ordered the move and PLAYERNAME whoever was
        /// moved. The zone is the target, not the one left behind.
        /// </summary>
        public static void WarStatusPopup_ActivityLog_PlayerMoved(Localize label, string? leaderName, string? playerName, string? zoneVisualId, bool isLong) =>
            Log(label, "Moved", isLong, ("LEADERNAME", Somebody(leaderName)), ("PLAYERNAME", Somebody(playerName)), ("ZONENAME", WarZoneNameTerm(zoneVisualId)));
        /// <summary>
        /// A level below 1 means that no battlefield was chosen and gives the "NoWar" message.
        /// LEVEL is passed in that case too. The player goes in as LEADERNAME.
        /// </summary>
        public static void WarStatusPopup_ActivityLog_BattlefieldSelected(Localize label, string? playerName, int battlefieldLevel, bool isLong) =>
            Log(label, battlefieldLevel < 1 ? "NoWar" : "BattlefieldSelected", isLong, ("LEADERNAME", Somebody(playerName)), ("LEVEL", battlefieldLevel));
        /// <summary>
        /// Names the marked zone; an unknown one appears as hidden.
        /// </summary>
        public static void WarStatusPopup_ActivityLog_MarkTarget(Localize label, string? leaderName, string? zoneVisualId, bool isLong) =>
            Log(label, "PriorityTarget", isLong, ("LEADERNAME", Somebody(leaderName)), ("ZONENAME", WarZoneNameTerm(zoneVisualId)));
        /// <summary>
        /// No zone is passed, as only the removal is reported.
        /// </summary>
        public static void WarStatusPopup_ActivityLog_RemoveTarget(Localize label, string? leaderName, bool isLong) =>
            Log(label, "PriorityTargetRemoved", isLong, ("LEADERNAME", Somebody(leaderName)));
        /// <summary>
        /// Nobody is named, just the zone and the number of attempts it took.
        /// </summary>
        public static void WarStatusPopup_ActivityLog_ZoneDestroyed(Localize label, int totalAttempts, string? zoneVisualId, bool isLong) =>
            Log(label, "ZoneDestroyed", isLong, ("ZONENAME", WarZoneNameTerm(zoneVisualId)), ("ATTEMPTS", totalAttempts));
        /// <summary>
        /// Looks at the wipeout from the player's side: if the enemy did it, the own guild "got
        /// wiped out". ActivityMessage therefore passes the opposite of isFriendly.
        /// </summary>
        public static void WarStatusPopup_ActivityLog_Wipeout(Localize label, int totalAttempts, bool isLong, bool isEnemy) =>
            Log(label, isEnemy ? "GotWipedOut" : "WipeOut", isLong, ("ATTEMPTS", totalAttempts));

        /// <summary>Names have the colours of their sides: both guilds may have somebody of that name.</summary>
        public static void ActivityLog_BattleFinished(Localize label, string? playerName, string? zoneVisualId, bool defeated, bool isFriendly) => Log(
            label, defeated ? "DefeatedLineup" : "Attacked", false, ("PLAYERNAME", OfSide(Somebody(playerName), isFriendly)), ("ZONENAME", OfSide(WarZoneNameTerm(zoneVisualId), !isFriendly)));

        /// <summary>
        /// Wraps a name in the style of its side and returns finished text. The name may be a term
        /// or a player's text. In a battle entry the zone gets the side opposite to the attacker,
        /// since it belongs to the defenders.
        /// </summary>
        private static string OfSide(string name, bool isFriendly) => HudTexts.Get(isFriendly ? GetStyleText_Guild : GetStyleText_Enemy, name);
        /// <summary>
        /// Common end of the log methods. It joins prefix, message and an optional "Long": "Moved"
        /// with isLong gives "UI/GuildWars_WarStatus_ActivityMessageMovedLong". Each message
        /// written in both lengths thus needs two texts, while ActivityLog_BattleFinished always
        /// asks for the short one.
        /// </summary>
        private static void Log(Localize label, string message, bool isLong, params ReadOnlySpan<(string, object?)> parameters) =>
            label.Show($"UI/GuildWars_WarStatus_ActivityMessage{message}{(isLong ? "Long" : "")}", parameters);

        /// <returns>A term for whoever has no name, or is not known any more.</returns>
        internal static string Somebody(string? name) => string.IsNullOrEmpty(name) ? "UI/GuildWars_Team_Unknown" : PlayerText.Of(name);

        /// <summary>
        /// Returns finished text, not a term. None stands for no filter and is named after the
        /// order in time; a declared filter uses its member's name, and an undeclared value gives a
        /// dash rather than a failed lookup.
        /// </summary>
        public static string WarStatusPopup_ActivityLog_FilterName_Text(GuildWarsWarStatusPopup.Filter filter) => filter switch
        {
            GuildWarsWarStatusPopup.Filter.None => HudTexts.Get("UI/GuildWars_WarStatus_ActivityMessageFilter_Chronological"),
            _ when Enum.IsDefined(filter) => HudTexts.Get($"UI/GuildWars_WarStatus_ActivityMessageFilter_{filter}"),
            _ => "-",
        };

        // What came of it

        public static string EndOfWarRewardPopup_Disclaimer(bool win, bool participated, bool lastWar) => "UI/GuildWars_WarEndRewardPopup_Tooltip_Disclaimer_"
            + (lastWar ? "LastWar" : !participated ? "NotElligible" : win ? "WarWon" : "WarLost");

        /// <param name="rank">Counted from 0, as the one before.</param>
        public static void EndOfWarRewardPopup_RankChange(Localize label, long rank, long? previousRank) => label.Show(
            "UI/GuildWars_WarEndRewardPopup_SeasonalWidget_Placement_" + (previousRank is not { } before || rank < before ? "RankUp" : rank == before ? "NoChange" : "RankDown"), ("AMOUNT", rank + 1));

        /// <summary>
        /// Differs from WarZoneHidden, which gives the name for such a zone; this one is the
        /// message for a flyout.
        /// </summary>
        public static void WarZone_Hidden_Flyout(Localize label) => label.Show("UI/GuildWars_WarZone_Hidden_Flyout");

        /// <summary>None names nobody who is known.</summary>
        public static void ZoneSlotWidget_DefeatedBy(Localize label, string? defeatedByDisplayName) => label.Show("UI/Mow_GuWa_DefeatedBy", ("PLAYER_NAME", Somebody(defeatedByDisplayName)));
        /// <summary>
        /// The loss is passed as it comes, with no sign or formatting added.
        /// </summary>
        public static void BattleEndScreen_HealthChanged(Localize label, int healthLost) => label.Show("UI/GuildWars_BES_HealthChanged", ("AMOUNT", healthLost));
        /// <summary>
        /// Both versions receive the time, so it must be given even for a player who did not take
        /// part.
        /// </summary>
        public static void EndOfSeasonRewardPopup_Disclaimer(Localize label, bool participated, string formattedTime) =>
            label.Show(participated ? "UI/GuildWars_WarSeasonEndRewardPopup_Disclaimer" : "UI/GuildWars_WarSeasonEndRewardPopup_Disclaimer_NotEligible", ("TIME", formattedTime));

        /// <param name="scoreMultiplier">In hundredths.</param>
        public static void EndOfWarFinalPosition_Tooltip(Localize title, Localize description, int finalScore, int scoreMultiplier, int winnerTotalCollectionPowerBonus)
        {
            title.Show("UI/GuildWars_WarEndPopup_FinalScore_Title");
            // The multiplier is divided by 100f, not 100, to keep its fraction: 150 gives 1.5,
            // where whole numbers would give 1. The final score is passed as given and is not
            // multiplied here.
            description.Show(
                "UI/GuildWars_WarEndPopup_FinalScore_Description", ("SCORE_MULTIPLIER", scoreMultiplier / 100f), ("FINAL_SCORE", finalScore),
                ("WINNER_TOTAL_COLLECTION_POWER_BONUS", winnerTotalCollectionPowerBonus));
        }

        /// <summary>
        /// Splits a war's score into its four sources, each taken from the breakdown unchanged. No
        /// total is calculated or passed.
        /// </summary>
        public static void EndOfWarScoreBreakdown_Tooltip(Localize title, Localize description, GuildWarEndOfWarRewardScoreBreakdownDto scoreBreakdown)
        {
            title.Show("UI/GuildWars_WarEndRewardPopup_Tooltip_ScoreBreakdown_Title");
            description.Show(
                "UI/GuildWars_WarEndRewardPopup_Tooltip_ScoreBreakdown_Description", ("DEFEATING_UNITS", scoreBreakdown.defeatingUnits), ("ELIMINATING_LINEUP", scoreBreakdown.eliminatingLineup),
                ("ELIMINATING_FIRST_LINEUP", scoreBreakdown.eliminatingFirstLineup), ("ELIMINATING_WAR_ZONES", scoreBreakdown.eliminatingWarZones));
        }

        /// <param name="zoneName">A term.</param>
        public static void ChatMessage(Localize label, string sourceUserName, string zoneName, ChatGuildWarMessageWidget.MessageType messageType) => label.Show(
            messageType switch
            {
                ChatGuildWarMessageWidget.MessageType.TargetZoneSet => "UI/GuildWars_PriorityTarget_GuildMessage_Set",
                ChatGuildWarMessageWidget.MessageType.TargetZoneDestroyed => "UI/GuildWars_PriorityTarget_GuildMessage_Destroyed",
                _ => throw new ArgumentOutOfRangeException(nameof(messageType)),
            }, ("PLAYER_NAME", PlayerText.Of(sourceUserName)), ("ZONE_NAME", zoneName));
    }
}
