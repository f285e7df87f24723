/*
 * Both effects ask ReinforcedHiveNodeAbility for the same condition, so the armor modifier and the
 * block override switch on and off together, and a change to the rhythm there moves both.
 */
namespace KalnBattle;

/// <summary>Active in every other round.</summary>
public sealed class ReinforcedHiveNode_ExtraArmorEffect() : StaticStatModifierEffect(TriggeredAbilityType.ReinforcedHiveNode)
{
    protected override AbilityTrigger ActiveWhen => ReinforcedHiveNodeAbility.GetEffectActiveCondition(DSL);
}

/// <inheritdoc cref="ReinforcedHiveNode_ExtraArmorEffect"/>
public sealed class ReinforcedHiveNode_ExtraBlockEffect() : StatOverrideEffect(isModifiable: false, TriggeredAbilityType.ReinforcedHiveNode)
{
    protected override AbilityTrigger ActiveWhen => ReinforcedHiveNodeAbility.GetEffectActiveCondition(DSL);
}
