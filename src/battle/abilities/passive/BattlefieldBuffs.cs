/*
 * Mission modifiers that raise stats, add marker effects or create shields. Each class pairs a
 * trigger, which is built once and kept, with a behaviour that is built for each use. The
 * subclasses of KeepBuffed share its trigger and its loop over the units still without a buff, and
 * supply the grant; the effects on the units are the only record of who has been served. The other
 * modifiers act on the event's unit or on a group that they select.
 */
namespace KalnBattle;

// What a mission does for and against units without hurting anybody.

/// <summary>Gives enemy units something that they keep: whoever comes later or returns from the dead gets it, too.</summary>
/// <param name="buffs">Whoever has one of them needs none.</param>
public abstract class KeepBuffed(params EffectType[] buffs) : BattlefieldModifier
{
    /// <summary>
    /// Only living units are selected, since UnitsOf starts from them. The trigger and the loop
    /// both read this property, so an override narrows both.
    /// </summary>
    protected virtual TargetsSelector Missing => DSL.EntitiesWithoutEffects(UnitsOf(TeamId.Team2_DefaultEnemy), buffs);

    /// <summary>
    /// Must add one of the effects in buffs; otherwise the unit stays in Missing and gets the grant
    /// again at the next event.
    /// </summary>
    protected abstract AbilityBehaviour Grant(TargetsSelector unit, AbilityState abilityState);

    /// <summary>
    /// The event's own unit is not looked at: one event serves all units that lack the buff, and
    /// once none does, the trigger stays silent.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(
            EventTriggerType.MatchSetup, EventTriggerType.MatchInit, EventTriggerType.InitialMatchUnitAdded, EventTriggerType.UnitAdded,
            EventTriggerType.UnitRevived, EventTriggerType.UnitResurrected) &
        DSL.AmountIsGreaterThanZero(Missing);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Foreach(Missing, unit => DSL.If(DSL.IsInTeam(unit, TeamId.Team2_DefaultEnemy), Grant(unit, abilityState)));

    /// <summary>Raises a stat by a part of what the unit had at first.</summary>
    protected AbilityBehaviour Raise(TargetsSelector unit, StatType stat, EffectType buff, IAmountFormula percentage) =>
        DSL.AddStaticStatModifierEffect(unit, buff, stat, DSL.PercentageOf(DSL.StatAmount(unit, stat, StatPart.Initial), percentage));
}

public sealed class EnvArmourSuppliesAbility() : KeepBuffed(EffectType.EnvArmourSuppliedArmourBuff)
{
    /// <summary>
    /// With an initial armour of 40 and a configured 25 percent, the unit gains 10.
    /// </summary>
    protected override AbilityBehaviour Grant(TargetsSelector unit, AbilityState abilityState) =>
        Raise(unit, StatType.FixedArmor, EffectType.EnvArmourSuppliedArmourBuff, Variable(Var.extraArmorPct, abilityState));
}

public sealed class EnvFortifiedAbility() : KeepBuffed(EffectType.EnvFortifiedArmourBuff, EffectType.EnvFortifiedDmgBuff)
{
    /// <summary>
    /// Both effects must be added together, because a unit with just one of them no longer counts
    /// as missing and would not get the other.
    /// </summary>
    protected override AbilityBehaviour Grant(TargetsSelector unit, AbilityState abilityState) =>
        Raise(unit, StatType.FixedArmor, EffectType.EnvFortifiedArmourBuff, Variable(Var.extraArmorPct, abilityState)) &
        Raise(unit, StatType.Attack, EffectType.EnvFortifiedDmgBuff, Variable(Var.extraDmgPct, abilityState));
}

/// <summary>Marks those whose greater health they had before the battle.</summary>
public sealed class EnvDefenderHealthBuffAbility(EffectType envDefenderHealthBuff) : KeepBuffed(envDefenderHealthBuff)
{
    /// <summary>
    /// Summoned units do not count as missing, so they neither set off the trigger nor get the
    /// effect.
    /// </summary>
    protected override TargetsSelector Missing => DSL.UnitsWithoutTrait(base.Missing, UnitTrait.Summon);

    protected override AbilityBehaviour Grant(TargetsSelector unit, AbilityState abilityState) =>
        DSL.AddEffect(envDefenderHealthBuff, AbilityStateReference, null!, unit);
}

/// <summary>One kind of unit has more health and hits harder.</summary>
public sealed class EnvSurvivalStatBoostAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.InitialMatchUnitAdded) | DSL.On(EventTriggerType.UnitConfigChanged)) &
        DSL.IsUnitWithVisualId(DSL.Actor, Config.GetStringConstant(Const.unitId));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var damage = PartOfInitial(StatType.Attack, Const.dmgPct);
        var health = PartOfInitial(StatType.Health, Const.healthPct);
        var moreDamage = DSL.AddOrUpdateStaticStatModifierEffect(DSL.Actor, EffectType.EnvSurvivalStatBoost_Damage, StatType.Attack, damage);
        var moreHealth = DSL.AddOrUpdateStaticStatModifierEffect(DSL.Actor, EffectType.EnvSurvivalStatBoost_Health, StatType.Health, health);
        // After a change of configuration the modifiers are set without the checks for zero below,
        // so that an amount that has dropped to zero can replace the older one. Current health is
        // not filled up in this case.
        if (triggerType == EventTriggerType.UnitConfigChanged) return moreDamage & moreHealth;

        var greatestHealth = DSL.StatAmount(DSL.Actor, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.OnlyAlive);
        var fillUp = DSL.ChangeStat(
            DSL.Actor, new(StatType.Health, StatPart.Current), ChangeStatMode.FillUp, DSL.PercentageOf(greatestHealth, health),
            selectionType: UnitSelectionType.OnlyAlive);
        return DSL.If(damage, moreDamage) & DSL.If(health, moreHealth & fillUp);
    }

    /// <summary>
    /// Based on the initial stat, so earlier boosts do not feed into later ones: an initial attack
    /// of 50 and 20 percent give 10, however often this runs.
    /// </summary>
    private IAmountFormula PartOfInitial(StatType stat, AbilityConstantType percentage) =>
        DSL.PercentageOf(DSL.StatAmount(DSL.Actor, stat, StatPart.Initial), Constant(percentage));
}

/// <summary>Whoever does not begin is shielded in the first turn, unless one of them has a shield already.</summary>
public sealed class EnvStartProtectionAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.AmountIsZero(DSL.TotalTurnsFinished());

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Objects and steppable units are taken out before the shield check, so a shield on one of
        // them does not keep the others from being protected.
        var units = DSL.NonSteppableOrObjectUnits(DSL.Units(DSL.AllAliveUnits() - DSL.CurrentTurnUnits(), unique: true));
        return DSL.If(
            !DSL.AmountIsGreaterThanZero(DSL.StatAmount(units, StatType.Shield)),
            DSL.CreateShield(units, Constant(Const.shieldHp), friendly: true, DSL.One, AbilityType));
    }
}

/// <summary>Heroes of the first team arrive with the shield that the player has collected.</summary>
public sealed class EnvReinforcementShieldAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitAdded) | DSL.On(EventTriggerType.InitialMatchUnitAdded)) & DSL.IsHero(DSL.Actor) &
        DSL.IsInTeam(DSL.Actor, TeamId.Team1_Default);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The percentage comes from the query, not from the configuration. At 15 percent, a hero
        // with 200 maximum health gets a shield of 30; at zero none is created.
        var (_, _, percentage) = Query.GetReinforcementShield();
        var amount = DSL.PercentageOf(DSL.StatAmount(DSL.Actor, StatType.Health, StatPart.Maximum), percentage);
        return DSL.If(amount, DSL.CreateShield(DSL.Actor, amount, friendly: true, null!, AbilityType));
    }
}

/// <summary>Whoever captures a point that belongs to nobody is shielded.</summary>
public sealed class EnvCapturePointShieldAbility : BattlefieldModifier
{
    /// <summary>
    /// A point taken from another player still has an owner and gives no shield.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TerritoryCaptured) & DSL.AmountIsZero(DSL.TerritoryOwner(DSL.Target));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // A missing, zero or negative percentage switches the shield off.
        if (!Config.TryGetNumberConstant(Const.shieldPct, out var percentage) || percentage <= 0) return DSL.Nothing();
        return DSL.CreateShield(
            DSL.Actor, DSL.PercentageOf(DSL.StatAmount(DSL.Actor, StatType.Health, StatPart.Initial), percentage), friendly: true,
            DSL.TurnsFromRounds(Constant(Const.nrOfRounds)), AbilityType);
    }
}

/// <summary>Marks the units with which the enemy starts, once the player has lost before.</summary>
public sealed class EnvAttemptDebuffAbility : BattlefieldModifier
{
    /// <summary>
    /// The amount is just a switch: above zero the effect is added, and its size does not reach the
    /// behaviour.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.InitialMatchUnitAdded) & DSL.IsInTeam(DSL.Caster, TeamId.Team2_DefaultEnemy) &
        DSL.AmountIsGreaterThanZero(Constant(Const.amount));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.AttemptsDebuff, DSL.AbilityStateFromLevel(DSL.One), null!, DSL.Caster);
}

internal sealed class BattlefieldBuffRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        // Each pass of the loop has its own variables, so each factory keeps its own effect and
        // makes a new ability with it on every call.
        foreach (var (ability, effect) in new[]
        {
            (TriggeredAbilityType.EnvDefenderHealthBuff, EffectType.EnvDefenderHealthBuff),
            (TriggeredAbilityType.EnvDefenderHealthBuff2, EffectType.EnvDefenderHealthBuff2),
        }) registrations.Add(ability, () => [new EnvDefenderHealthBuffAbility(effect)]);
    }
}
