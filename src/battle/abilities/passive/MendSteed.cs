namespace KalnBattle;

/// <summary>After its move, a wounded owner takes the health that it lacks from adjacent summoned units, an equal share from each.</summary>
public sealed class MendSteedAbility : AfterOwnMoveAbility
{
    protected override IAbilityTrigger CreateTrigger() => (AbilityTrigger)base.CreateTrigger() & DSL.IsWounded(DSL.Caster);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var summons = DSL.UnitsWithTrait(DSL.AdjacentUnits(DSL.Caster, unique: true), UnitTrait.Summon);
        var share = DSL.Divide(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Missing), DSL.Count(summons));
        return DSL.StealHealth(
            DSL.Caster, [DSL.Caster], summons, StatAddMode.FillUp, DSL.Min(Variable(Var.hpToSteal, abilityState), share), TriggeredAbilityType.MendSteed);
    }
}
