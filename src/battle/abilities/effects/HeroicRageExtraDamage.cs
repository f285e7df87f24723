namespace KalnBattle;

/// <summary>Raises the target's attack each time that the effect is added. The increase is permanent.</summary>
public sealed class HeroicRageExtraDamageEffect() : BaseEffect(TriggeredAbilityType.HeroicRage)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => ChangeStat(
        target, effect, new(StatType.Attack, StatPart.Modification), Config.GetVariableForLevel(Var.extraDmg, GetAbilityState(effect)),
        selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);
}
