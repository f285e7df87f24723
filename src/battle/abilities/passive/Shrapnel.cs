namespace KalnBattle;

/// <summary>The owner's ranged attacks also hit random tiles around the target, and pin the units there.</summary>
public sealed class ShrapnelAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster & DSL.IsRangedAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.Cache(
            DSL.PickRandomly(DSL.AdjacentTiles(DSL.Target), Constant(Const.nrOfProjectiles), includeTaunt: true), matchAbilityEntities: false);
        return DSL.AttackWithAttackDamage(DSL.Owner, tiles, MinMaxDamage(abilityState), DamageProfileType.Blast, GetHits(), AbilityType)
            & DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Units(tiles, unique: true));
    }
}
