/*
 * Shows short messages in battle and in menus, such as why an action is refused or what an effect
 * did. Many methods show one fixed term, while others build it from an enum member's name or pass
 * numbers as parameters. When an ability cannot be used, AbilityError takes the broken rule, lets
 * GetAbilityErrorTerm choose the term and shows it. No state is kept.
 */
using Engine;
using KalnBattle;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Flyouts
    {
        public static void NoActionsLeft(Localize label) => label.Show("UI/BattleFlyout_NoActionsLeft");
        public static void ActsByItself(Localize label) => label.Show("UI/BattleFlyout_ActsByItself");
        public static void OutOfRange(Localize label) => label.Show("UI/BattleFlyout_OutOfRange");
        public static void BattleFlyout_Deepstrike_PowerUp(Localize label) => label.Show("UI/BattleFlyout_Deepstrike_PowerUp");
        /// <summary>
        /// Shares its term with the arm for TargetIsEnemy in GetAbilityErrorTerm, so both ways lead
        /// to the same message.
        /// </summary>
        public static void SelectEnemy(Localize label) => label.Show("UI/BattleFlyout_AbilityError_SelectEnemy");
        public static void NoTargetsInRange(Localize label) => label.Show("UI/BattleFlyout_NoTargetsInRange");
        /// <param name="isLimited">Whether the battle itself limits the ammunition, so that the player's own would not help.</param>
        public static void AbilityAmmo(Localize label, bool isLimited) => label.Show(isLimited ? "UI/MoW_Battle_OutOfAmmo_Limited_Flyout" : "UI/MoW_Battle_OutOfAmmo_Flyout");
        /// <summary>
        /// This is also the term that GetAbilityErrorTerm falls back to for rules without a message
        /// of their own.
        /// </summary>
        public static void AbilityErrorGeneric(Localize label) => label.Show("UI/BattleFlyout_AbilityError_NoEffect");
        public static void EnemyTurn(Localize label) => label.Show("UI/BattleFlyout_EnemyTurn");
        public static void CriticalAttack(Localize label) => label.Show("UI/BattleFlyout_Crit");
        public static void OverkillAttack(Localize label) => label.Show("UI/BattleFlyout_Overkill");
        public static void Fled(Localize label) => label.Show("UI/BattleFlyout_Fled");
        public static void Executed(Localize label) => label.Show("UI/BattleFlyout_Executed");
        public static void PowerUpResurrectNoUse(Localize label) => label.Show("UI/PowerUp_Resurrect_Flyout_NoUse");
        public static void PowerUpResurrect(Localize label) => label.Show("UI/PowerUp_Resurrect_Flyout");
        public static void Missed(Localize label) => label.Show("UI/BattleFlyout_Missed");
        public static void HeroDetailsScreen_ApplyXpBookButton_FlyoutBookMissing(Localize label) => label.Show("UI/HeroDetailsScreen_ApplyXpBookButton_FlyoutBookMissing");
        public static void HeroDetailsScreen_ApplyXpBookButton_MaxXpLvl(Localize label) => label.Show("UI/HeroDetailsScreen_ApplyXpBookButton_MaxXpLvl");
        public static void ComingSoon(Localize label) => label.Show("UI/ComingSoon");
        public static void ClearPreviousTreasureBeachTier(Localize label) => label.Show("UI/TreasureBeach_Tooltip_LockedTier");
        public static void ClearPreviousTreasureBeachEncounter(Localize label) => label.Show("UI/TreasureBeach_LockedTier_Flyout");
        public static void WavesClaimLevelUpFirst(Localize label) => label.Show("UI/WavesGameMode_Flyout_ClaimLevelUpFirst");
        public static void UnlockCampaignAfterLevel15(Localize label) => label.Show("UI/Campaign2_UnlockAfterLevel15_Flyout");
        public static void HonorYourHeroes_SelectUnitFirst(Localize label) => label.Show("UI/HonorYourHeroes_SelectUnitFirst_Flyout");
        public static void ReferAFriendDisabled(Localize label) => label.Show("UI/ReferAFriend_Flyout_FeatureDisabled");
        public static void ElderShopLocked(Localize label) => label.Show("UI/ElderShop_Tooltip_StillLocked");
        /// <summary>
        /// The number of turns is passed as it is; 0 is not treated specially.
        /// </summary>
        public static void AbilityCooldown(Localize label, int turns) => label.Show("UI/Ability_Blocked_Cooldown", ("TURNS", turns));
        /// <summary>
        /// The term comes from the enum member's name, so a type that can reach this method needs a
        /// text named after it with "_Flyout" at the end. The label comes second here, unlike in
        /// most neighbours.
        /// </summary>
        public static void PowerUp(TriggeredAbilityType powerUp, Localize label) => label.Show($"UI/{powerUp}_Flyout");
        /// <summary>
        /// Works like PowerUp, but with the name of the effect; both share the "UI/..._Flyout"
        /// pattern, so an ability type and an effect type of the same name would share one text.
        /// </summary>
        public static void WalkingOnTileWithEffect(EffectType effectType, Localize label) => label.Show($"UI/{effectType}_Flyout");
        public static void StartBattleButton_MinUnitsNotReached_Flyout(Localize label, int minHeroesToBring) =>
            label.Show("UI/StartBattleButton_MinUnitsNotReached_Flyout", ("NEEDED", minHeroesToBring));
        /// <summary>
        /// Only shows what GetAbilityErrorTerm returns; callers that need the term without a label
        /// can call that method directly.
        /// </summary>
        public static void AbilityError(IBrokenTargetingRule brokenRule, Localize label) => label.Show(GetAbilityErrorTerm(brokenRule));

        /// <summary>
        /// The switch binds more tightly than the plus, so the prefix is put before the result of
        /// whichever arm matches: TargetIsInRange gives "UI/BattleFlyout_OutOfRange". Arms must
        /// therefore leave the prefix out. Several rules share a message where the player has to do
        /// the same thing, such as the three about a free adjacent tile. A rule not listed gets
        /// "AbilityError_NoEffect", so a new rule works at once but with a vague text.
        /// </summary>
        public static string GetAbilityErrorTerm(IBrokenTargetingRule brokenRule) => "UI/BattleFlyout_" + brokenRule.Type switch
        {
            TargetingRule.CasterHasNotMoved => "AbilityError_OnlyBeforeMove",
            TargetingRule.CasterCanMove => "AbilityError_CantMove",
            TargetingRule.TargetHasFreeAdjacentTile or TargetingRule.CasterHasFreeAdjacentTile or TargetingRule.AddCasterIfAtLeastOneFreeTileInRange => "AbilityError_NeedsUnoccupiedAdjacentTiles",
            TargetingRule.TargetTileIsFree => "AbilityError_Taken",
            TargetingRule.TargetIsAtRange or TargetingRule.TargetIsNotAdjacent or TargetingRule.TargetIsNotAdjacentToEnemy => "AbilityError_CantAttackAdjacentEnemies",
            TargetingRule.AddCasterIfAtLeastOneTarget => "NoTargetsInRange",
            TargetingRule.TargetIsEnemy => "AbilityError_SelectEnemy",
            TargetingRule.TargetIsFriendly => "AbilityError_OnlyFriends",
            TargetingRule.TargetIsUnobscured => "AbilityError_LineOfSightIsObscured",
            TargetingRule.TargetIsInRange => "OutOfRange",
            TargetingRule.CasterHasCompletedOneTurn or TargetingRule.AlreadyUseThisTurn => "AbilityError_CanBeUsedNextTurn",
            TargetingRule.CasterHas2TurnsLeft => "AbilityError_TooLate",
            _ => "AbilityError_NoEffect",
        };

        /// <summary>
        /// The effect's name comes from Tooltips, so that flyout and tooltip agree. The amount is
        /// the size of the change, not the new level; EffectLevelDecrease follows the same pattern.
        /// </summary>
        public static void EffectLevelIncrease(Localize label, EffectType effectType, int amount) =>
            label.Show("UI/BattleFlyout_EffectLevelIncrease", ("EFFECT_NAME", Tooltips.EffectName(effectType, null)), ("INCREASE", amount));

        /// <summary>The number of remaining hits has no name.</summary>
        public static void EffectLevelDecrease(Localize label, EffectType effectType, int amount) => label.Show(
            "UI/BattleFlyout_EffectLevelDecrease", ("EFFECT_NAME", effectType == EffectType.MasterAnnihilator_extraHit ? "" : Tooltips.EffectName(effectType, null)), ("DECREASE", amount));
    }
}
