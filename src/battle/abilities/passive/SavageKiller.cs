namespace KalnBattle;

/// <summary>Strikes summoned enemies that move or appear next to the owner, and adjacent enemies that use abilities.</summary>
public sealed class SavageKillerAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    /// <summary>The target of the strike. An enemy that uses an ability is the caster of its event, an enemy that moves or appears is the target. Only the first event has a current ability.</summary>
    public override ITargetsSelector GetInitialTarget() =>
        DSL.If(DSL.Is(static entities => entities.CurrentAbilityOrEffect?.ActiveAbility != null), DSL.Caster, DSL.Target);

    protected override IAbilityTrigger CreateTrigger()
    {
        var isSummonBeside = DSL.HasTrait(DSL.Target, UnitTrait.Summon) & DSL.IsAdjacent(DSL.Owner, DSL.Target) & DSL.AreEnemies(DSL.Owner, DSL.Target);
        var comes = DSL.On(EventTriggerType.UnitAfterMove) | DSL.On(EventTriggerType.UnitDisplaced)
            | (DSL.On(EventTriggerType.UnitAdded) & !DSL.IsReplacedUnit(DSL.Target))
            | (DSL.On(EventTriggerType.UnitBecameTargetable) & !DSL.HasTile(DSL.PreviousTile(DSL.Target)) & !DSL.HasTile(DSL.TurnStartTile(DSL.Target)));
        var isAbilityBeside = DSL.On(EventTriggerType.PreUnitAbility) & !DSL.IsNormalAttackOrHealOrRepair()
            & !DSL.TriggeringAbilityIs(ActiveAbilityType.ArmouredMight_Move) & !DSL.TriggeringEffectIs(EffectType.Overwatch_AutoAttack)
            & DSL.IsAdjacent(DSL.Caster, DSL.Owner) & DSL.AreEnemies(DSL.Caster, DSL.Owner);
        return (comes & isSummonBeside) | isAbilityBeside;
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, triggerType == EventTriggerType.PreUnitAbility ? DSL.Caster : DSL.Target, MinMaxDamage(abilityState), GetDamageProfile(), GetHits(),
        AbilityType);
}
