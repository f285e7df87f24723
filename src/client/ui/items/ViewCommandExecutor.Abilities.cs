/*
 * Chooses what the ability popup shows and handles the tap that buys the next level.
 * ShowAbilityPopup reads the unit's current state and opens the popup as locked, at its highest
 * level, short of XP level or upgradeable; the last two get the local Upgrade as their action.
 * After a purchase Upgrade calls ShowAbilityPopup again, so the popup is refilled from the unit's
 * new state and the next tap starts from there.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    /// <summary>When an ability's level was shown. A quick second tap is ignored, as the player has not read the next price yet and must not be led to the resources either.</summary>
    private Appearance _abilityLevel;

    /// <param name="overrideAbilityConfigLevel">Whether the ability is shown at its own level instead of the hero's.</param>
    public void ShowAbilityPopup(IUnitModel unit, KalnMeta.UnitAbility ability, bool overrideAbilityConfigLevel)
    {
        var (popup, units, isMachine) = (menus.upgradeAbility.Get()!, menus.Player.UnitProgression, unit.IsMachineOfWar());
        popup.ShowAgain = () => ShowAbilityPopup(unit, ability, overrideAbilityConfigLevel);
        var config = ability.IsPrimary ? unit.GetPrimaryAbilityConfig() : unit.GetSecondaryAbilityConfig();
        // At takes the multiplier from the config chosen above and replaces only the level, so
        // config has to be set before this line.
        if (overrideAbilityConfigLevel) config = At(ability.Level);
        if (ability.IsLocked)
        {
            var needed = ability.IsPrimary ? units.ProgressionLevelNeededToUnlockPrimaryAbility(isMachine) : units.ProgressionLevelNeededToUnlockSecondaryAbility(isMachine);
            // A locked ability is previewed at level 1 and without a next level, whatever level it
            // carries.
            popup.ShowLocked(Data(At(new(1)), null), unit.IsLocked(), units.GetRarityForProgressionIndex(needed, unit.Id), unit.AbilityUpgradeCosts(ability.IsPrimary).Resources);
        }
        else if (!ability.HasNextLevel) popup.ShowMaxLevel(Data(config, null));
        else
        {
            // An ability shown at level 3 is compared with level 4. The branch above has already
            // ruled out abilities without a next level.
            var (data, costs) = (Data(config, At(config.AbilityState.Level + 1)), unit.AbilityUpgradeCosts(ability.IsPrimary).Resources);
            // Missing resources also end up in ShowUpgradeable, so that the button stays usable
            // and Upgrade can lead to the missing resource.
            if (unit.CanAbilityBeUpgraded(ability.IsPrimary) == OperationRequirements.MissingExtraRequirements)
                popup.ShowMissingXpLevel(data, unit.GetXpLevelToUpgradeAbility(ability.IsPrimary), costs, Upgrade);
            else popup.ShowUpgradeable(data, costs, Upgrade);
        }

        UpgradeAbilityPopup.AbilityData Data(StatefulAbilityConfiguration now, StatefulAbilityConfiguration? next) => new(ability, now, next, unit.Id, unit.IsReleasable(), isMachine);
        StatefulAbilityConfiguration At(KalnCore.Level level) => unit.GetAbilityConfig(ability.Id!, new AbilityState(level, config.AbilityState.VariableMultiplierPercentage));

        void Upgrade()
        {
            if (!_abilityLevel.IsMeant) return;
            // Checked anew at each tap, since resources may have changed while the popup was open.
            // Results without a case do nothing.
            switch (unit.CanAbilityBeUpgraded(ability.IsPrimary))
            {
                case OperationRequirements.Ready:
                    UpgradeUnitAbility(unit.Id, ability.IsPrimary);
                    // The ability is read from the unit again to get the level after the upgrade,
                    // and ShowAgain now repeats this newer call.
                    ShowAbilityPopup(unit, ability.IsPrimary ? unit.GetPrimaryAbility() : unit.GetSecondaryAbility(), false);
                    popup.ExecuteVisualUpgrade();
                    _abilityLevel = Appearance.Now;
                    break;
                case OperationRequirements.MissingResources or OperationRequirements.MissingDependencies:
                    var missing = units.GetMainMissingAbilityUpgradeCost(unit.Id, ability.IsPrimary);
                    ShowWhereToFindResourcePopup(new(unit, ability.IsPrimary), missing.Category, missing.Id!, popup.AnimateHide, null, null, closeAllPopups: false, animateShow: true);
                    break;
            }
        }
    }
}
