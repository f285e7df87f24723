namespace KalnBattle;

// What units gain, and give to others, at certain points of a turn.

/// <summary>One more projectile for each turn of others that the owner has seen.</summary>
public sealed class BirdWhispererExtraProjectilesAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & !DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BirdWhisperer_ExtraProjectiles, AbilityStateReference, DSL.Owner);
}

/// <summary>More damage for each enemy that died.</summary>
public sealed class BirdWhispererExtraDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.AreEnemies(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BirdWhisperer_ExtraDmg, AbilityStateReference, DSL.Owner);
}

public abstract class OwnTurnStartAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsOwnersTurn();
}

/// <summary>Friends beside the owner strike harder for a turn.</summary>
public sealed class InspiringPresenceAbility : OwnTurnStartAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddStaticStatModifierEffect(
        DSL.AdjacentFriends(DSL.Owner, unique: true), EffectType.InspiringPresence_ExtraDmg, StatType.Attack, Variable(Var.extraDmg, abilityState), turns: 1);
}

/// <summary>One of the friends beside the owner strikes harder from now on.</summary>
public sealed class TakeThisAbility : OwnTurnStartAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddStaticStatModifierEffect(
        DSL.PickRandomly(DSL.AdjacentFriends(DSL.Owner, unique: true), 1), EffectType.TakeThis_ExtraDmg, StatType.Attack,
        Variable(Var.extraDmg, abilityState));
}

/// <summary>Its ability gets stronger in every turn.</summary>
public sealed class MegaShooterMayhemAbility_ExtraDmg : OwnTurnStartAbility
{
    public override void ExecuteBy(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType) =>
        OperationProcessor.AddUnitActiveAbilityModification(entities.Owner, Var.extraDmg, Config.GetVariableForLevel(Var.extraDmg, abilityState));
}

/// <summary>A turn of rest makes the owner stronger.</summary>
public sealed class StarPowerAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitFinishedTurn) & DSL.OwnerIsActor & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.ActiveAbilityUsed)
        & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.StarPower_Effect, AbilityStateReference, DSL.Owner);
}

// One projectile more for the owner's ability

public sealed class RocketBarrage_Rounds_ExtraProjectilesAbility : OwnTurnStartAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddAbilityStatModifierEffect(null, DSL.Owner, EffectType.RocketBarrage_ExtraProjectiles, Const.nrOfProjectiles, DSL.One);
}

/// <summary>For every repair on the board.</summary>
/// <param name="whenFired">Also when others run the ability by name. They mean its other part.</param>
public abstract class ProjectileForRepairAbility(EffectType effect, AbilityConstantType projectiles, bool whenFired = false) : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitRepaired);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom && !whenFired
            ? DSL.Nothing()
            : DSL.AddAbilityStatModifierEffect(null, DSL.Owner, effect, projectiles, DSL.One);
}

public sealed class RocketBarrage_Repair_ExtraProjectilesAbility()
    : ProjectileForRepairAbility(EffectType.RocketBarrage_ExtraProjectiles, Const.nrOfProjectiles, whenFired: true);

public sealed class Zinger_Repair_ExtraProjectilesAbility() : ProjectileForRepairAbility(EffectType.Zinger_ExtraProjectiles, Const.nrOfProjectiles);

public sealed class VolatileRockets_Repair_ExtraProjectilesAbility()
    : ProjectileForRepairAbility(EffectType.VolatileRockets_ExtraProjectiles, Const.nrOfProjectiles_2);
