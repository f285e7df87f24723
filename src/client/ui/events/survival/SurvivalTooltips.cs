/*
 * Makes the tooltips for reinforcement shields and reinforcement points: the first is returned as
 * a definition for the caller to show, the second is shown at once at the given anchor.
 */
using Engine;

namespace KalnClient;

/// <summary>Explains the boosts of survival battles, on the event's page and in the battle.</summary>
internal static class SurvivalTooltips
{
    /// <summary>
    /// The percentage goes into the description, the number of shields into the note below it.
    /// </summary>
    public static DynamicTooltipDefinition ReinforcementShieldTooltipDefinition(int oneInstanceShieldPct, int shieldInstances) => new DynamicTooltipDefinition()
        .AddTitle(KalnLocalization.Survival.Tooltip_ReinforcementShield_Title).AddSeparator()
        .AddDescription(text => KalnLocalization.Survival.Tooltip_ReinforcementShield_Description(text, oneInstanceShieldPct)).AddSeparator()
        .AddInfo(text => KalnLocalization.Survival.Tooltip_ReinforcementShield_Info(text, shieldInstances));

    /// <summary>
    /// Does nothing without a tooltip manager.
    /// </summary>
    public static void ShowReinforcementTooltip(ITooltipManager? tooltipManager, SceneObject tooltipAnchor) => tooltipManager?.ShowTitleDescription(
        tooltipAnchor, ArrowPosition.Up,
        (title, description) =>
        {
            KalnLocalization.Survival.ReinforcementPoint_Name(title);
            KalnLocalization.Survival.ReinforcementPoint_Description(description);
        });
}
