using Engine;

namespace KalnClient;

/// <summary>What helps in survival battles, explained on the page and in the battle.</summary>
internal static class SurvivalTooltips
{
    public static DynamicTooltipDefinition ReinforcementShieldTooltipDefinition(int oneInstanceShieldPct, int shieldInstances) => new DynamicTooltipDefinition()
        .AddTitle("Abilities/PowerUp_ReinforcementShield_Name").AddSeparator()
        .AddDescription(text => text.Show("Abilities/PowerUp_ReinforcementShield_CurrentLevelDescription", ("shieldPct", oneInstanceShieldPct))).AddSeparator()
        .AddInfo(text => text.Show("Abilities/PowerUp_ReinforcementShield_CurrentAmountInfo", ("AMOUNT", shieldInstances)));

    public static void ShowReinforcementTooltip(ITooltipManager tooltipManager, SceneObject tooltipAnchor) => tooltipManager?.ShowTitleDescription(
        tooltipAnchor, ArrowPosition.Up,
        (title, description) => (title.Term, description.Term) = ("UI/Survival_ReinforcementPoint_Name", "UI/Survival_ReinforcementPoint_Description"));
}
