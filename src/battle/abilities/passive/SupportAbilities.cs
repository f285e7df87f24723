/*
 * Each ability here pairs a trigger with the behaviour that it sets off, and none of them calls
 * another. Three work on the friends adjacent to the owner, selected with unique set, and narrow
 * that group by trait or condition before they repair it or add effects. Amounts come from
 * Variable or Constant, so balance changes belong in the configuration.
 */
namespace KalnBattle;

// Repairs, cover and haste for the owner and those beside it.

public sealed class ExplosivePresents_CooldownAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitDefeated);

    /// <summary>
    /// The change is minus one, so each triggering shortens the wait for ExplosivePresents.
    /// CreateTrigger adds no condition on who was defeated or by whom.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.ChangeCooldown(DSL.Owner, ActiveAbilityType.ExplosivePresents, DSL.Negative(DSL.One));
}

/// <summary>Repairs a machine beside the place where it stops, or frees one of what ails it.</summary>
public sealed class FabricatorClawArrayAbility : BaseTriggeredAbility
{
    /// <summary>
    /// A repairable machine comes first; only when there is none does the choice fall to a machine
    /// with negative effects. Trigger and behaviour each read this property and so build their own
    /// random pick: the trigger shows that a target exists, not which one will be repaired.
    /// </summary>
    private TargetsSelector RandomTarget
    {
        get
        {
            var machines = DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Mechanical);
            return DSL.PickRandomly(DSL.Repairable(machines, HealScope.Unit), 1).Otherwise(DSL.PickRandomly(DSL.UnitsWithNegativeEffects(machines), 1));
        }
    }

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(RandomTarget);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Repair(DSL.Owner, RandomTarget, Variable(Var.hpToRepair, abilityState), TriggeredAbilityType.FabricatorClawArray);
}

public sealed class GuildBossRunAwayAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchEnd);
    /// <summary>
    /// The attack goes to the tiles of the owner itself, and no move is ordered.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackTiles(DSL.Tiles(DSL.Owner));
}

public sealed class MendingMetalRepairAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.IsOwnersTurn() & DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsDamaged(DSL.Owner);

    /// <summary>
    /// The amount is a share of maximum health, not of what is missing: with a maximum of 200 and
    /// hpPct at 10 it is 20. RemoveEffects is off, so this repair leaves effects in place.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Repair(
        DSL.Owner, DSL.Owner, DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum), Constant(Const.hpPct)),
        TriggeredAbilityType.MendingMetalRepair, new() { Scope = HealScope.UnitMember, RemoveEffects = false });
}

/// <summary>Friends beside it can slip past enemies, and are harder to hit.</summary>
public sealed class NightshroudAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsTurnOf(DSL.Owner);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var friends = DSL.AdjacentFriends(DSL.Owner, unique: true);
        // Friends that already have the Infiltrate trait are skipped for the first effect only;
        // the damage reduction goes to the whole group.
        return DSL.AddEffect(
                EffectType.Infiltrate_UnitEffect, AbilityStateReference, DSL.Owner, DSL.UnitsWithoutTrait(friends, UnitTrait.Infiltrate), DSL.One)
            & DSL.AddEffect(EffectType.Nightshroud_DmgReduction, AbilityStateReference, DSL.Owner, friends, DSL.TurnsFromRounds(1));
    }
}

/// <summary>Repairs friends beside it and lets them move further. When an ability asks for it, heroes get nothing.</summary>
public sealed class RelentlessMarchAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var friends = DSL.AdjacentFriends(DSL.Owner, unique: true);
        // CreateTrigger listens to turn starts only, so Custom means an activation from elsewhere.
        // The heroes must leave the group before the return, as both the effect and the repair use
        // it.
        if (triggerType == EventTriggerType.Custom) friends -= DSL.HeroUnits(friends);
        // Stationary friends miss the movement effect but are still repaired.
        return DSL.AddEffect(EffectType.RelentlessMarch_Effect, AbilityStateReference, DSL.UnitsWithoutTrait(friends, UnitTrait.Stationary), turns: 1)
            + DSL.Repair(DSL.Owner, friends, Variable(Var.hpToRepair, abilityState), TriggeredAbilityType.RelentlessMarch);
    }
}
