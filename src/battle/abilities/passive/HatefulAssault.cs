namespace KalnBattle;

/// <summary>Strikes each enemy that moves away from the owner, once in a phase.</summary>
public sealed class HatefulAssault_ExtraAttackAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitMove) & DSL.AreEnemies(DSL.Actor, DSL.Owner) & DSL.IsAdjacent(DSL.Actor, DSL.Owner)
        & !DSL.HasEffect(DSL.Actor, EffectType.HatefulAssault_AlreadyAttacked) & !DSL.AreEqual(DSL.Tiles(DSL.Actor), DSL.TargetTiles);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, MinMaxDamage(abilityState), DamageProfileType.Power, GetHits(), AbilityType)
        & DSL.AddEffect(EffectType.HatefulAssault_AlreadyAttacked, AbilityStateReference, DSL.Target);
}

/// <summary>Has no behaviour: it only holds the configuration for the extra damage and the extra attack.</summary>
public sealed class HatefulAssaultAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}

public sealed class HatefulAssault_ExtraDamageAbility() : OwnerEffect(EffectType.HatefulAssault_ExtraDmg);
