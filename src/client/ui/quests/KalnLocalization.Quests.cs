/*
 * Fills the labels of quests: titles, task descriptions, progress and the times that are left.
 * Titles and descriptions take two steps: QuestScreen_SetParameters turns the progress and the
 * task's parameters into named values on the label, then the label gets the term whose text uses
 * those names. Progress bars and timers skip the first step and pass their few values along with
 * the term. Nothing is kept here between calls, so the label alone holds the result.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Ui
    {
        /// <summary>
        /// Serves both GAME_MODE, which translates a single mode, and GAME_MODES, where
        /// ListWithAndOr gets it to translate the modes of a list. It yields translated text, not a
        /// term.
        /// </summary>
        private static readonly Func<GameMode, string?> _translateGameMode = gameMode => GetTranslatedString(QuestGameModeTerm(gameMode));

        /// <summary>What has to happen for the task to move on, where its own words leave that open.</summary>
        public static string QuestCountsTerm(QuestTaskType task) => HasValidTranslation($"Quests/Counts_{task}") ? $"Quests/Counts_{task}" : "Quests/Counts";

        /// <summary>All that a quest's texts can name. What the task does not name is left out.</summary>
        public static void QuestScreen_SetParameters(StringReplaceParameters targetParameters, int currentProgress, int maxProgress, TaskParametersDto? taskParameters)
        {
            // Both amounts are set before the check for parameters, so that a task without any can
            // still show, for instance, 3 of 10.
            Set("CURRENT_AMOUNT", Numbers.Write(currentProgress));
            Set("TARGET_AMOUNT", Numbers.Write(maxProgress));
            if (taskParameters is not { } it) return;
            if (it.color is { } color) Set("COLOR", Units.StylizedAffinityNameTerm(color));
            // Sets the long and the short name together, so that a text can use either one. Units
            // below work the same way under names of their own, as a task may have both a hero and
            // a unit.
            if (it.heroId is { } hero)
            {
                Set("LONG_HERO_NAME", Units.UnitNameTerm(hero));
                Set("HERO_NAME", Units.UnitShortNameTerm(hero));
            }
            if (it.unitId is { } unit)
            {
                Set("LONG_UNIT_NAME", Units.UnitNameTerm(unit));
                Set("UNIT_NAME", Units.UnitShortNameTerm(unit));
            }
            if (it.unitClass is { } unitClass) Set("CLASS", Units.ClassName(unitClass));
            // The mission type is a string, so an empty one counts as missing, just like null.
            if (!string.IsNullOrEmpty(it.missionType)) Set("QUEST_TYPE", Units.QuestTypeName(it.missionType));
            if (it.damageProfileType is { } damage)
            {
                // The same term goes in under two names, so a text gets the same words whichever
                // of them it uses. Keep the two in step.
                Set("DAMAGE_TYPE", Units.WeaponDamageProfileRawNameTerm(damage));
                Set("DAMAGE_PROFILE_TYPE", Units.WeaponDamageProfileRawNameTerm(damage));
            }
            if (it.factionId is { } faction) Set("FACTION_NAME", Units.StylizedFactionNameTerm(faction));
            if (it.factionTrait is { } alliance) Set("FACTION_TRAIT", Units.GrandAllianceNameTerm($"{alliance}"));
            if (it.trait is { } trait) Set("TRAIT", Traits.TraitNameTermStyled(trait));
            if (it.gameMode is { } gameMode) Set("GAME_MODE", _translateGameMode(gameMode));
            // Independent of GAME_MODE: a task with a single mode and a list of modes sets both
            // names.
            if (it.gameModes is { } gameModes) Set("GAME_MODES", ListWithAndOr(gameModes, _translateGameMode));
            if (it.gameModeTrack is { } track) Set("GAME_MODE_TRACK", Units.GrandAllianceNameTerm(track));
            if (it.level is { } level) Set("LEVEL", $"{level.GetValue()}");
            if (it.rank is { } rank) Set("RANK", Units.RankNameWithIconTerm(rank));
            // The title term is made from the id and the type together. With only one of them,
            // CAMPAIGN is not set.
            if (it is { campaignId: { } campaignId, campaignType: { } campaignType }) Set("CAMPAIGN", CampaignTitleTerm(campaignId, campaignType));

            // Writes into the caller's targetParameters. It adds or replaces one name at a time
            // and removes none.
            void Set(string name, string? value) => targetParameters.AddOrReplaceParameter(name, value);
        }

        /// <summary>
        /// Collects the values in a temporary set and copies them to the label, so that the rules
        /// for which names are set stay in the other overload alone.
        /// </summary>
        public static void QuestScreen_SetParameters(Localize label, int currentProgress, int maxProgress, TaskParametersDto? taskParameters)
        {
            StringReplaceParameters parameters = new();
            QuestScreen_SetParameters(parameters, currentProgress, maxProgress, taskParameters);
            foreach (var (name, value) in parameters.stringParameters) label.SetParameter(name, value);
        }

        /// <summary>The title of a quest.</summary>
        public static void QuestScreen_QuestLocalization(
            Localize label, int currentProgress, int maxProgress, int positionOfQuestInQuestChain, int totalQuestChainLength, string questTitleLocaKey, TaskParametersDto? taskParameters)
        {
            QuestScreen_SetParameters(label, currentProgress, maxProgress, taskParameters);
            QuestTitle(label, questTitleLocaKey, positionOfQuestInQuestChain, totalQuestChainLength);
        }

        /// <inheritdoc cref="QuestScreen_QuestLocalization(Localize, int, int, int, int, string, TaskParametersDto)"/>
        public static void QuestScreen_QuestLocalization(Localize label, IQuestModel quest)
        {
            // Only the first task gives the title its values, however many tasks the quest has. In
            // QuestQuickLinksPopup the title therefore keeps to the first task, while the
            // description follows the chosen one.
            var first = quest.Tasks().FirstOrDefault();
            QuestScreen_QuestLocalization(
                label, first.CurrentProgress(), first.MaxProgress(), quest.GetPositionOfQuestInQuestChain(), quest.GetTotalQuestChainLength(), quest.GetLocalizationKey(), first.TaskParameters());
        }

        /// <summary>What a quest asks for.</summary>
        public static void QuestScreen_QuestLocalization(Localize label, int currentProgress, int maxProgress, string taskDescriptionLocalizationKey, TaskParametersDto? taskParameters)
        {
            QuestScreen_SetParameters(label, currentProgress, maxProgress, taskParameters);
            label.Term = QuestTaskLocalizationTerm(taskDescriptionLocalizationKey);
        }

        /// <summary>
        /// Passes just the place in the chain, for instance 2 of 5. A title that also names amounts
        /// or heroes needs QuestScreen_SetParameters to have run on the label, as in
        /// QuestScreen_QuestLocalization.
        /// </summary>
        public static void QuestTitle(Localize label, string questTitleLocaKey, int positionOfQuestInQuestChain, int totalQuestChainLength) =>
            label.Show(questTitleLocaKey, ("CHAIN_POSITION", positionOfQuestInQuestChain), ("CHAIN_LENGTH", totalQuestChainLength));

        /// <summary>In more words, where there are any.</summary>
        public static void QuestQuickLinks_DetailedQuestTaskDescription(Localize label, int currentProgress, int maxProgress, string taskDescriptionLocalizationKey, TaskParametersDto? taskParameters)
        {
            QuestScreen_SetParameters(label, currentProgress, maxProgress, taskParameters);
            // Both terms come from the same key. The usual task term is the fallback, so a task
            // without a detailed text needs no special handling by the caller.
            label.SetTermWithFallback(DetailedQuestTaskLocalizationTerm(taskDescriptionLocalizationKey), QuestTaskLocalizationTerm(taskDescriptionLocalizationKey));
        }

        /// <param name="numberFormat">Groups the digits of large numbers.</param>
        public static void ProgressBar(Localize label, int current, int max, bool numberFormat) =>
            label.Show("UI/ProgressBarProgress", ("CURRENT", numberFormat ? Numbers.Write(current) : current), ("MAX", numberFormat ? Numbers.Write(max) : max));

        // Times that are left, in one or two units

        public static void QuestScreen_QuestCompletedTimer(Localize label, string time1, string? time2) => Timer(label, "UI/QuestScreen_QuestCompletedTimer", time1, time2);
        public static void QuestScreen_TimedQuestTimer(Localize label, string time1, string? time2) => Timer(label, "UI/QuestScreen_TimedQuest_Timer", time1, time2);
        public static void QuestScreen_DailyLoginBonusRefreshTimer(Localize label, string time1, string? time2) => Timer(label, "UI/QuestScreen_DLBRefreshTimer", time1, time2);
        public static void QuestScreen_DailyLoginBonusNextRewardTimer(Localize label, string time1, string? time2) => Timer(label, "UI/QuestScreen_DLBNextReward", time1, time2);

        /// <summary>
        /// The second time picks the form: null or empty leads to the term with _Short, anything
        /// else to the one with _Long. With "2h" and "5m", the term UI/QuestScreen_TimedQuest_Timer
        /// becomes UI/QuestScreen_TimedQuest_Timer_Long. A new timer therefore needs both terms.
        /// </summary>
        private static void Timer(Localize label, string term, string time1, string? time2) =>
            label.Show(string.IsNullOrEmpty(time2) ? $"{term}_Short" : $"{term}_Long", ("TIME1", time1), ("TIME2", time2));

        // Offers with texts of their own
    }
}
