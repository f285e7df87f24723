/*
 * Most revivals here hook into the moment before death and differ in who may be saved, with how
 * much health and how often. GhostEffect sits on a tile and keeps its own "done" marker on the
 * unit, while the Medivark effects fill in the filter, chance and health that ReviveEffect asks
 * for. The two FuelledByFury effects revive nobody: they hold state that is renewed at turn start
 * and cleared by a revival. The remaining effects block healing or turn damage dealt into health,
 * and RevivalRows ties the ghost effect types to their factories.
 */
namespace KalnBattle;

// Effects that bring units back, keep them from healing, or heal them by what they do.

/// <summary>On a tile that a unit has left: the unit returns there once if it dies, as long as nobody else has come.</summary>
/// <param name="doneEffectType">Tells that the unit has returned.</param>
public sealed class GhostEffect(EffectType doneEffectType, AbilityOrEffect abilityOrEffect) : BaseEffect(abilityOrEffect)
{
    private readonly EffectType _doneEffectType = doneEffectType;

    /// <summary>
    /// The owner is the tile, not the unit. While no unit can be placed on it the ghost is
    /// inactive, but it stays there and can become active again.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.IsCanAddUnit(DSL.Owner);
    protected override AbilityTrigger ReactsWhen => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.AreEqual(DSL.Target, SourceUnit);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        var unit = GetSourceUnitSelector(effect);
        // TimeFlux revives with an amount set by the ability's level, any other source with the
        // unit's full initial health. The unit is not alive at this point, hence the selection
        // type Any.
        var health = SourceAbility == TriggeredAbilityType.TimeFlux
            ? DSL.Direct(Config.GetVariableForLevel(Var.hp, abilityState))
            : DSL.StatAmount(unit, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any);
        // The marker is added before the revival, and while the unit carries it no ghost with the
        // same marker type will bring it back. The ghost removes itself in the same sequence, so
        // it is used up by a success.
        return DSL.If(
            !DSL.IsAlive(unit) & !DSL.HasEffect(unit, _doneEffectType),
            DSL.AddEffect(_doneEffectType, DSL.Direct(GetAbilityStateReference(effect)), unit)
            + DSL.Revive(unit, unit, health, HealType.Any, EffectType, DSL.Owner) + GetRemoveEffectBehaviour(effect));
    }

    /// <summary>
    /// Three ways to end unused: the unit moves again, so this is no longer the tile it left last;
    /// another unit arrives on the tile; or the unit dies while the ghost is inactive and could not
    /// react.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.PreUnitMove => React(DSL.AreEqual(DSL.Caster, SourceUnit), GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitPositionChanged_1 =>
                React(!DSL.AreEqual(DSL.Caster, SourceUnit) & DSL.OwnerIsTargetTile, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitDeath => React(
                DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.AreEqual(DSL.Target, SourceUnit) & !DSL.IsEffectActive(DSL.Effect),
                GetRemoveEffectBehaviour(effect)),
            _ => null,
        };
}

/// <summary>Active while the fury of its owner can still bring it back in this turn.</summary>
public sealed class FuelledByFury_CanReviveEffect() : BaseEffect(TriggeredAbilityType.FuelledByFury, hasAutomaticActivation: false)
{
    /// <summary>
    /// Automatic activation is off, so these events alone set the state. DSL.True renews it at the
    /// start of either side's turn. A revival by another ability leaves it active, because the
    /// current ability must be FuelledByFury.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.AbilityInit => React(DSL.OwnerIsActor, DSL.ActivateEffect(effect)),
            EventTriggerType.TurnStart_EffectActivation => React(DSL.True, DSL.ActivateEffect(effect)),
            EventTriggerType.UnitRevived =>
                React(DSL.OwnerIsTarget & DSL.CurrentAbilityIs(TriggeredAbilityType.FuelledByFury), DSL.DeactivateEffect(effect)),
            _ => null,
        };
}

/// <summary>No blow is so great that the owner could not return, until it has.</summary>
public sealed class FuelledByFury_BlockOverkillEffect() : BaseEffect(TriggeredAbilityType.FuelledByFury, hasAutomaticActivation: false)
{
    public override int Priority => -100;

    /// <summary>
    /// The flag is on the target between apply and revert, so the two must stay mirrored.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Add(UnitFlag.PreventOverkill);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.PreventOverkill);

    /// <summary>
    /// Any revival of the owner ends the protection, whatever ability caused it, unlike in
    /// FuelledByFury_CanReviveEffect.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.AbilityInit => React(DSL.OwnerIsActor, DSL.ActivateEffect(effect)),
            EventTriggerType.TurnStart_EffectActivation => React(DSL.True, DSL.ActivateEffect(effect)),
            EventTriggerType.UnitRevived => React(DSL.OwnerIsTarget, DSL.DeactivateEffect(effect)),
            _ => null,
        };
}

/// <summary>A healer who may save a friend beside it.</summary>
public sealed class Medivark_ReviveEffect() : ReviveEffect(TurnsEnabled.Both, TriggeredAbilityType.Medivark)
{
    /// <summary>
    /// ReviveOnOverkill keeps its default of false, so an overkill does not trigger this healer.
    /// </summary>
    protected override AbilityTrigger CreateTargetFilter() =>
        DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable);

    /// <summary>
    /// A failed roll does not use up the turn's revival, because the base class deactivates the
    /// effect together with the successful revive.
    /// </summary>
    protected override int GetReviveChance() => Config.GetNumberConstant(Const.chance);
    /// <summary>
    /// The base class caps this at the target's initial health: 50 for a unit that began with 40
    /// gives 40.
    /// </summary>
    protected override int GetReviveHP(AbilityState abilityState) => Config.GetVariableForLevel(Var.hp, abilityState);
}

/// <summary>Saves only its own kind, but even from the worst blows.</summary>
public sealed class TaintedMedivark_ReviveEffect() : ReviveEffect(TurnsEnabled.Both, TriggeredAbilityType.TaintedMedivark)
{
    /// <summary>
    /// Passed by the base class to OnPreDeath, which then also reacts to overkill.
    /// </summary>
    protected override bool ReviveOnOverkill => true;

    protected override AbilityTrigger CreateTargetFilter() =>
        DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.HasTrait(DSL.Target, UnitTrait.Chaos)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable);

    protected override int GetReviveChance() => Config.GetNumberConstant(Const.chance);
    protected override int GetReviveHP(AbilityState abilityState) => Config.GetVariableForLevel(Var.hp, abilityState);
}

/// <summary>The owner can be neither healed nor repaired nor revived.</summary>
public sealed class FuryOfTheAncientsEffect() : BaseEffect(TriggeredAbilityType.FuryOfTheAncients)
{
    /// <summary>
    /// The blocker is stored under the effect's id, so reverting takes away this entry and leaves
    /// those of other effects.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<HealthComponent>().HealBlockers.Add(effect.Id, new(effect.Id));

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<HealthComponent>().HealBlockers.Remove(effect.Id);
}

/// <summary>The owner heals by a part of the damage that it or its drones deal, once for each level.</summary>
public sealed class LifeStealEffect() : BaseEffect(TriggeredAbilityType.EnhancementLifeSteal)
{
    /// <summary>
    /// For a drone's attack the caster is the drone, so the owner is found as the caster's parent.
    /// The parent ability is checked too, so other units spawned by the owner do not heal it.
    /// </summary>
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.Attack) & DSL.IsUnit(DSL.Target)
        & (DSL.OwnerIsCaster
            | DSL.AreEqual(DSL.ParentAbility, ActiveAbilityType.RK36SniperDroneSquadAttack) & DSL.AreEqual(DSL.Parent(DSL.Caster), DSL.Owner));

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        // With 200 damage, an hpPct of 10 and effect level 3, the share is 20 and the amount 60.
        var share = DSL.PercentageOf(DSL.TotalDamage, Constant(Const.hpPct));
        var amount = DSL.Multiply(share, DSL.EffectLevel(DSL.Entity(effect)));
        var repair = DSL.Repair(
            DSL.Owner, DSL.Owner, amount, TriggeredAbilityType.EnhancementLifeSteal, new() { Scope = HealScope.UnitMember, RemoveEffects = false });
        var heal = DSL.Heal(DSL.Owner, DSL.Owner, amount, new() { Scope = HealScope.UnitMember, RemoveEffects = false });
        // If the share is zero, nothing is healed and no target is reported. A repairable owner is
        // repaired, any other is healed, by the same amount.
        return DSL.If(
            DSL.AmountIsGreaterThanZero(share), DSL.If(DSL.IsRepairable(DSL.Owner), repair, heal) & DSL.Inform(TagKey.Target_Id, DSL.Target));
    }
}

internal sealed class RevivalRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        // Each ability has its own marker type, so a return through one does not use up the other.
        // The ability passed here also decides the health in GhostEffect.
        registrations.Add(EffectType.TimeFlux_Revive, () => new GhostEffect(EffectType.TimeFlux_Revive_Done, TriggeredAbilityType.TimeFlux));
        registrations.Add(
            EffectType.EchoesFromTheVoid_Revive, () => new GhostEffect(EffectType.EchoesFromTheVoid_Revive_Done, TriggeredAbilityType.EchoesFromTheVoid));
    }
}
