/*
 * Writes the texts of guild boss battles, seasons and the supporting battles that weaken the boss.
 * A modifier goes through Describe, which asks the short or detailed term method, both built on
 * Term, and then sets the parameters and the term on the label. An empty term means that there is
 * no text for the modifier, and the label is emptied. The other methods pass numbers, formatted
 * times or names to fixed terms. No state is kept.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class GuildBoss
    {
        public static void GuildBoss_BattleEndScreen_Replay_Problem_Title(Localize label) => label.Show("UI/GuildBoss_BattleEndScreen_Replay_Problem_Headline");
        public static void GuildBoss_BattleEndScreen_Replay_Problem_Description(Localize label) => label.Show("UI/GuildBoss_BattleEndScreen_Replay_Problem");
        public static void GuildBossButton_SeasonEnded(Localize label) => label.Show("UI/GuildsScreen_GuildBossButton_SeasonEnded");
        /// <summary>
        /// Uses the term of the offline chat, so an edit of that text also changes this message.
        /// </summary>
        public static void BattleStartButton_WaitingForLoadBattleCallback(Localize label) => label.Show("UI/GuildsScreen_Chat_Offline_Text");
        /// <summary>
        /// The index counts from 0 but the terms from 1: index 0 gives "..._Title_1".
        /// </summary>
        public static string GuildBossBattleEndTitleTerm(int damageTableIndex) => $"UI/GuildBossBattleEndScreen_Title_{damageTableIndex + 1}";
        public static void GuildBossBattleBriefingPopup_Contribution_AmountOfBattles(Localize label, int amountOfBattles) =>
            label.Show("UI/GuildBoss_BattlePreviewPopup_Contributors_AmountOfBattles", ("AMOUNT_OF_BATTLES", amountOfBattles));
        public static void GuildBossBattleBriefingPopup_BombButtonDamageRange(Localize label, int bombMinDamage, int bombMaxDamage) =>
            label.Show("UI/GuildBossBattleBriefingPopup_BombButton_Damage_Range", ("BOMB_MIN_DAMAGE", bombMinDamage), ("BOMB_MAX_DAMAGE", bombMaxDamage));
        public static void GuildBossGameModeSeasonEnding(Localize label, int season) =>
            label.Show("UI/GameMode_Screen_GuildBoss_SeasonEndingTitle", ("SEASON", season));
        public static void GuildBossGameModeSeasonEnded(Localize label, int season) =>
            label.Show("UI/GameMode_Screen_GuildBoss_SeasonEnded", ("SEASON", season));
        public static void GuildBossGameModeNextSeasonStartingSoon(Localize label, string formattedTime) =>
            label.Show("UI/GameMode_Screen_GuildBoss_SeasonStarting_NextSeasonTimer", ("TIME_LEFT", formattedTime));
        /// <summary>
        /// Start of each term that Term builds; the middle names what is weakened and the ending is
        /// "short" or "detailed".
        /// </summary>
        private const string Modification = "UI/GuildBossSupportingBattle_Modification_";

        /// <summary>Writes a short text about a weakening of the boss.</summary>
        public static void GuildBossSupportingBattle_Modification_Short(Localize label, GuildBossModifier modifier) => Describe(label, modifier, null);

        /// <summary>Writes a whole sentence about a weakening of the boss.</summary>
        public static void GuildBossSupportingBattle_Modification_Detailed(Localize label, GuildBossModifier modifier, string bossUnitId) => Describe(label, modifier, bossUnitId);

        /// <summary>
        /// For a cut of all stats of an ability, the short text uses the general "Ability" in place
        /// of the ability's own id, so one short text serves all abilities. The detailed one has a
        /// text for each ability.
        /// </summary>
        public static string GuildBossSupportingBattle_Modification_ShortTerm(GuildBossModifierType type, string target, string subTarget) =>
            Term(type, type == GuildBossModifierType.bossAbilityAllStatsPctDecrease ? "Ability" : null, target, subTarget, "short");
        /// <summary>
        /// Passing null leaves the choice of the middle part to the type.
        /// </summary>
        public static string GuildBossSupportingBattle_Modification_DetailedTerm(GuildBossModifierType type, string target, string subTarget) => Term(type, null, target, subTarget, "detailed");

        /// <summary>When there are several targets, the term of the first one names them all.</summary>
        public static string AdjustModifierSubTArget(string subTarget) => subTarget.Split(',')[0];

        /// <summary>
        /// A given what wins over the one derived from the type. For example,
        /// bossAbilityConstantDecrease with target "X" and subTarget "a,b" and the ending "short"
        /// gives "..._Modification_Ability_X_a_short".
        /// </summary>
        private static string Term(GuildBossModifierType type, string? what, string target, string subTarget, string ending)
        {
            // Splitting an empty string gives one empty entry, so an empty subTarget is accepted
            // and yields an empty part.
            var part = AdjustModifierSubTArget(subTarget);
            // Types that raise an ability's value get "Ability_Increase_", and
            // bossAbilityVariablePctDecrease shares that prefix. A type without an arm gives null.
            what ??= type switch
            {
                GuildBossModifierType.bossStatDecrease or GuildBossModifierType.bossStatPctDecrease => target,
                GuildBossModifierType.bossAbilityAllStatsPctDecrease => $"Ability_{target}",
                GuildBossModifierType.bossAbilityConstantDecrease or GuildBossModifierType.bossAbilityVariableDecrease => $"Ability_{target}_{part}",
                GuildBossModifierType.unitStatPctDecrease => $"Unit_{part}",
                GuildBossModifierType.bossAbilityConstantIncrease or GuildBossModifierType.bossAbilityVariableIncrease or GuildBossModifierType.bossAbilityVariablePctDecrease =>
                    $"Ability_Increase_{target}_{part}",
                GuildBossModifierType.unitAmountDecrease => "Unit_Amount",
                _ => null,
            };
            // The empty string is the sign for "no text", which Describe checks for; null is not
            // passed on.
            return what == null ? "" : $"{Modification}{what}_{ending}";
        }

        /// <summary>
        /// The boss id also chooses the form: null asks for the short text, any other value for the
        /// detailed one.
        /// </summary>
        private static void Describe(Localize label, GuildBossModifier modifier, string? bossUnitId)
        {
            // Missing targets become empty strings, because the term methods split and join them.
            var (target, subTarget) = (modifier.Target ?? "", modifier.SubTarget ?? "");
            var term = bossUnitId == null ? GuildBossSupportingBattle_Modification_ShortTerm(modifier.Type, target, subTarget)
                : GuildBossSupportingBattle_Modification_DetailedTerm(modifier.Type, target, subTarget);
            if (term == "")
            {
                // Clears the label, so that a text from an earlier modifier does not stay visible.
                label.SetRawText("");
                return;
            }
            label.SetParameter("TARGET_AMOUNT", $"{modifier.Amount}");
            if (bossUnitId != null) label.SetParameter("BOSS_NAME", Units.UnitShortNameTerm(bossUnitId));
            // The unit's id is in target for a stat change but in subTarget for a change of
            // amount. The last branch compares enum values by size, so reordering the members or
            // inserting one changes which types get an ability name. The unit types must be tested
            // before it.
            if (modifier.Type is GuildBossModifierType.unitStatPctDecrease) label.SetParameter("UNIT_NAME", Units.UnitShortNameTerm(target));
            else if (modifier.Type is GuildBossModifierType.unitAmountDecrease) label.SetParameter("UNIT_NAME", Units.UnitShortNameTerm(subTarget));
            else if (modifier.Type > GuildBossModifierType.bossStatPctDecrease) label.SetParameter("ABILITY_NAME", Abilities.GetNameTerm(target));
            // The term is set after the parameters, which are already on the label by then.
            label.Term = term;
        }

        /// <summary>
        /// The set index counts from 0, so index 0 of 5 sets is shown as set 1.
        /// </summary>
        public static void GuildBossGameModeButton_Rarity(Localize label, Rarity rarity, SetIndex setIndex, int setCount) => label.Show(
            "UI/GuildBossGameModeButton_Rarity", ("SET_COUNT", setCount), ("CURRENT_SET", setIndex.GetIntValue() + 1), ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        public static void GuildBossBattleBriefingPopup_HealthBar(Localize label, int currentHealth, int maxHealth) =>
            label.Show("UI/GuildBossBattleBriefingPopup_HealthBar_Text", ("CURRENT_HEALTH", Numbers.Write(currentHealth)), ("MAX_HEALTH", Numbers.Write(maxHealth)));
        /// <summary>
        /// With no maximum there is no sentence to fill, so the number is written directly,
        /// formatted as in the other overload.
        /// </summary>
        public static void GuildBossBattleBriefingPopup_HealthBar(Localize label, int currentHealth) => label.SetRawText(Numbers.Write(currentHealth));
        public static void GuildBossButton_HealthBar(Localize label, int currentHealth, int maxHealth) =>
            label.Show("UI/GuildsScreen_GuildBossButton_HealthBar_Text", ("CURRENT_HEALTH", Numbers.Write(currentHealth)), ("MAX_HEALTH", Numbers.Write(maxHealth)));
        public static void GuildBossSupportingBattle_Modification_Condition(Localize label, string unitId, int targetAmount) =>
            label.Show("UI/GuildBossSupportingBattle_Modification_Condition", ("BOSS_NAME", Units.UnitShortNameTerm(unitId)), ("TARGET_AMOUNT", Numbers.Write(targetAmount)));
        public static void GuildBossLeaderboardTierAndBoss(Localize label, Rarity rarity, string unitId, bool useShortName) => label.Show(
            "UI/GuildBossScreen_LeaderboardEntry_TierAndBoss", ("UNIT_NAME", useShortName ? Units.UnitShortNameTerm(unitId) : Units.UnitNameTerm(unitId)), ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        /// <summary>
        /// One turn or fewer, including 0, shows the text for the last turn. Neither text is given
        /// the number here.
        /// </summary>
        public static void GuildBossEnemyHud_Turns(Localize label, int turnsLeft) => label.Show(turnsLeft < 2 ? "UI/GuildBossEnemyHUD_Last Turn" : "UI/GuildBossEnemyHUD_TurnsLeft");
    }
}
