namespace KalnBattle;

/// <summary>
/// Base of power-ups. A power-up is a steppable unit on a tile that gives a bonus to the unit that steps on it. That unit is the actor of the event, and the
/// dying power-up is the owner. Subclasses say which bonus it is; a shield is added when the ability's configuration has one.
/// </summary>
public abstract class APowerUpAbility : BaseTriggeredAbility
{
    public readonly record struct PctBasedStatBoostType(StatType TargetStat, EffectType EffectType);
    public readonly record struct AbsoluteStatBoostType(AbilityConstantType Constant, StatType TargetStat, EffectType EffectType);

    public override bool AllowForDeadOwner => true;

    /// <summary>An effect that needs no amount; null for none.</summary>
    protected virtual EffectType? SelfContainedBoostEffect => null;

    protected virtual PctBasedStatBoostType? PctBasedStatBoost => null;
    protected virtual AbsoluteStatBoostType? AbsoluteStatBoost => null;
    protected virtual AbilityBehaviour? AdditionalBehavior(TargetsSelector target, AbilityState abilityState) => null;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: false, triggerOnSteppable: true) & DSL.OwnerIsTarget & DSL.HasDeathReason(DSL.Owner, DamageReason.Steppable) &
        !DSL.HasTrait(DSL.Actor, UnitTrait.Steppable);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddShield(DSL.Actor) & AddPctBasedBoost(DSL.Actor) & AddAbsoluteBoost(DSL.Actor) & AddSelfContainedBoostEffect(DSL.Actor) &
        AddAdditionalBehavior(DSL.Actor, abilityState);

    protected AbilityBehaviour AddShield(TargetsSelector target)
    {
        if (!Config.TryGetNumberConstant(Const.shieldPct, out var percentage) || percentage <= 0) return DSL.Nothing();
        var health = DSL.StatAmount(target, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.OnlyAlive);
        return DSL.CreateShield(target, DSL.PercentageOf(health, percentage), friendly: true, DSL.TurnsFromRounds(Constant(Const.nrOfRounds)));
    }

    protected AbilityBehaviour AddPctBasedBoost(TargetsSelector target)
    {
        if (PctBasedStatBoost is not { } boost) return DSL.Nothing();
        var percentage = Constant(boost.TargetStat == StatType.Health ? Const.healthPct : Const.dmgPct);
        var add = DSL.AddStaticStatModifierEffect(target, boost.EffectType, boost.TargetStat, percentage);
        if (boost.TargetStat != StatType.Health) return add;

        // The current health rises by the same amount as the maximum.
        const UnitSelectionType alive = UnitSelectionType.OnlyAlive;
        var gain = DSL.Cache(DSL.PercentageOf(DSL.StatAmount(target, StatType.Health, StatPart.Initial, selectionType: alive), percentage));
        return DSL.SetCache(gain) & add & DSL.ChangeStat(target, new(StatType.Health, StatPart.Current), ChangeStatMode.Add, gain, selectionType: alive);
    }

    protected AbilityBehaviour AddAbsoluteBoost(TargetsSelector target) =>
        AbsoluteStatBoost is { } boost
            ? DSL.AddStaticStatModifierEffect(target, boost.EffectType, boost.TargetStat, Constant(boost.Constant))
            : DSL.Nothing();

    protected AbilityBehaviour AddSelfContainedBoostEffect(TargetsSelector target) =>
        SelfContainedBoostEffect is { } effect ? DSL.AddEffect(effect, AbilityStateReference, target, target) : DSL.Nothing();

    protected AbilityBehaviour AddAdditionalBehavior(TargetsSelector target, AbilityState abilityState) =>
        AdditionalBehavior(target, abilityState) ?? DSL.Nothing();
}
