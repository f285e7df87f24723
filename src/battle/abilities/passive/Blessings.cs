/*
 * Builds passive abilities as pairs: a trigger that names the event and the owner's part in it,
 * and a behaviour that heals, shields or adds effects once that trigger holds. The classes share
 * no state and don't call each other. Several first form a group of friends by adding and
 * subtracting selectors, so the order of these steps decides who is reached. Where an effect lasts
 * one round, that is converted into turns first.
 */
namespace KalnBattle;

// What units do for themselves and for those beside them, in their turn or after a deed.

/// <summary>One of three blessings in each turn: fire, stone, wind.</summary>
public sealed class SereneUnifierAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn() & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var beside = DSL.AdjacentFriends(DSL.Caster, unique: true);
        // Friends beside the caster are taken out here because the next line filters the further
        // ones by faction: the near ones belong to the group whatever their faction, the far ones
        // only if they are Vuo.
        var further = DSL.SurroundingFriends(DSL.Caster, Constant(Const.range), unique: true) - beside;
        var group = beside + DSL.Caster + DSL.UnitsFromFaction(further, UnitFaction.Vuo);
        var round = DSL.TurnsFromRounds(1);
        return DSL.If(
                IsTurnOf(0),
                DSL.AddStaticStatModifierEffect(
                    group, EffectType.SereneUnifierStormOfFire, StatType.Attack, Variable(Var.extraDmg, abilityState), round))
            + DSL.If(IsTurnOf(1), DSL.AddEffect(EffectType.SereneUnifierSenseOfStone, AbilityStateReference, DSL.Caster, group, round))
            + DSL.If(
                IsTurnOf(2),
                DSL.AddStaticStatModifierEffect(
                    group, EffectType.SereneUnifierZephyrsGrace, StatType.Movement, Constant(Const.extraMovement), round))
            + Show(0, EffectType.SereneUnifierStormOfFire_Visual)
            + Show(1, EffectType.SereneUnifierSenseOfStone_Visual)
            + Show(2, EffectType.SereneUnifierZephyrsGrace_Visual);

        // The remainder of the caster's started turns by 3 picks the blessing: with 4 started
        // turns it is 1, so stone; 5 gives wind and 6 fire. Exactly one remainder matches, so one
        // blessing and its visual apply in a turn.
        AbilityTrigger IsTurnOf(int blessing) => DSL.Modulo(DSL.PlayerTurnsStarted(DSL.Caster), DSL.Direct(3), DSL.Direct(blessing));

        // The visual goes on the caster alone, while the blessing itself goes to the whole group.
        AbilityBehaviour Show(int blessing, EffectType effect) =>
            DSL.If(IsTurnOf(blessing), DSL.AddEffect(effect, AbilityStateReference, DSL.Caster, DSL.Caster, round));
    }
}

/// <summary>Heals the living beside the place where it stops.</summary>
public sealed class CrimsonPriestAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.IsOwnersTurn() & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var friends = DSL.AdjacentFriends(DSL.Owner, unique: true);
        return DSL.Heal(
            DSL.Owner, friends - DSL.MechanicalUnits(friends),
            DSL.RandomAmount(Variable(Var.hpToHeal, abilityState), Variable(Var.maxHpToHeal, abilityState)),
            new() { Scope = HealScope.UnitMember, RemoveEffects = false });
    }
}

/// <summary>Heals itself, and more after a heavy hit.</summary>
public sealed class TimeFluxAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn();

    /// <summary>
    /// The last hit is added to the base amount before the cap: base 10, a hit of 35 and a cap of
    /// 30 heal 30, while a hit of 5 heals 15.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Heal(
        DSL.Owner, DSL.Owner,
        DSL.Min(
            DSL.Sum(Variable(Var.hpToHeal, abilityState), DSL.LastHitDamageTakenLastTurn(DSL.Owner)), Variable(Var.maxHpToHeal, abilityState)),
        new() { Scope = HealScope.UnitMember, RemoveEffects = false });
}

public sealed class TimeFluxReviveAbility() : GhostReviveAbility(EffectType.TimeFlux_Revive, EffectType.TimeFlux_Revive_Done);

public sealed class BashorEadAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAfterMove) & DSL.OwnerIsCaster & DSL.AmountIsEqualOrGreater(DSL.TilesMovedThisTurn(DSL.Owner), DSL.Two);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BashorEad, AbilityStateReference, DSL.Caster, DSL.TurnsFromRounds(1));
}

/// <summary>Who comes back may use its ability again.</summary>
public sealed class TacticalPrecision_ResetAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The brackets matter because &amp; binds tighter than |. Without them a revival of any unit,
    /// not just of the owner, would reset the ability.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitRevived) | DSL.On(EventTriggerType.UnitResurrected)) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ResetActiveAbility(DSL.Owner);
}

/// <summary>The death of a hero at its hands heartens its people.</summary>
public sealed class TaleOfTheWarriorBred_KillAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsActor & DSL.IsHero(DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        const UnitSelectionType alive = UnitSelectionType.OnlyAlive;
        // The owner is removed before the filter by faction, so it never gets this effect from its
        // own kill.
        var others = DSL.Friends(DSL.Owner, DSL.AllAliveUnits(), alive) - DSL.Owner;
        return DSL.AddEffect(
            EffectType.TaleOfTheWarriorBred_OtherHrossvinn, AbilityStateReference, DSL.Owner,
            DSL.UnitsFromFaction(others, UnitFaction.Hrossvinn, alive));
    }
}

/// <summary>A kill in melee, or its arrival, shields the owner and those of Chaos beside it.</summary>
public sealed class WrathfulDevotionAbility : BaseTriggeredAbility
{
    /// <summary>
    /// WasKilledInMelee yields an amount rather than a condition, hence the comparison with zero.
    /// The arrival counts just while the teleport strike's effect is the current ability.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitDeath) & DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(DSL.WasKilledInMelee(DSL.Target, [])))
        | (DSL.On(EventTriggerType.UnitBecameTargetable) & DSL.OwnerIsTarget & DSL.CurrentAbilityIs(EffectType.TeleportStrike_TeleportingIn));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var group = DSL.Owner + DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Chaos);
        // Both halves of the trigger end here, and the event type tells an arrival from a kill.
        // Anything but UnitBecameTargetable counts as a kill, so a further event in the trigger
        // would need its own case.
        var visual = triggerType == EventTriggerType.UnitBecameTargetable
            ? EffectType.WrathfulDevotionTeleported_Visual
            : EffectType.WrathfulDevotionKilled_Visual;
        return DSL.CreateShield(group, Variable(Var.shieldHp, abilityState), friendly: true, DSL.TurnsFromRounds(1), AbilityType, combineAmount: true)
            + DSL.Foreach(group, unit => DSL.If(!DSL.HasEffect(unit, visual), DSL.AddEffect(visual, AbilityStateReference, group, turns: 1)));
    }
}
