namespace KalnBattle;

/// <summary>After a melee attack, the owner also strikes the target again or an enemy next to both owner and target.</summary>
public sealed class PrehensilePincerTailAbility : BaseTriggeredAbility
{
    public TargetsSelector GetTargets() =>
        (DSL.AdjacentUnits(DSL.Target, unique: true) & DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTiles, unique: true)) + DSL.Target;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.IsMeleeAttack() & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, DSL.PickRandomly(GetTargets(), 1, includeTaunt: true), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}
