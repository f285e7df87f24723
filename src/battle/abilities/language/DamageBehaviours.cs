/*
 * Turns selectors and formulas into hits and passes them to the operation processor.
 * ADamageBehaviour holds the shared loop: Execute of a derived class picks the attacker and calls
 * ExecuteTargets, which weeds out candidates that can't be hit and calls back ExecuteTarget for
 * each of the rest, merging the results. DirectDamageBehaviour runs a loop of its own because it
 * doesn't test whether a unit is targetable. The remaining behaviours damage a machine, or
 * display, discard or add hits. Damage amounts are calculated from the entities and the inherited
 * PreviousResult, which therefore has to be in place before Execute.
 */
namespace KalnBattle;

// Behaviours that deal damage. They determine attackers, targets and amounts, and leave the rest to operations.

/// <summary>Base of behaviours that hit each selected unit, or the unit on a selected tile. When there is none that can be hit, a hit on an empty tile is published.</summary>
public abstract class ADamageBehaviour(IMatchState state, ITargetsSelector target, IAmountFormula amount, ITargetsSelector? overrideKiller) : AbilityBehaviour
{
    /// <summary>
    /// Runs the whole hit loop for a derived class. The order of the tests matters: a unit must
    /// exist before its traits can be read, and only a unit that passes both tests reaches
    /// ExecuteTarget.
    /// </summary>
    protected OperationResult ExecuteTargets(IEntity? caster, in AbilityEntities entities, IOperationProcessor processor)
    {
        var result = new OperationResult();
        // Without a caster nothing happens at all: no hit, and no notice of an empty target
        // either.
        if (caster == null) return result;
        foreach (var candidate in target.Select(entities))
        {
            // A candidate without a unit is reported by its own id, and a null candidate as
            // NO_ENTITY. A unit that can't be hit is reported by its main tile instead, so the
            // notice doesn't carry the unit's id. For three candidates, an empty tile, an
            // invincible unit and an ordinary one, there are two notices and one call of
            // ExecuteTarget.
            if (candidate.GetUnit(state) is not { } unit) InformOfEmptyTarget(candidate?.Id ?? EntityId.NO_ENTITY, processor);
            else if (!unit.IsTargetable() || unit.HasTrait(UnitTrait.Invincible)) InformOfEmptyTarget(unit.GetMainTileId(state), processor);
            else result.Combine(ExecuteTarget(caster, unit, entities, processor));
        }
        return result;
    }

    /// <summary>
    /// Called once for each unit that passed the tests, with the entities as Execute received them.
    /// An implementation that needs the unit as active target has to set it itself.
    /// </summary>
    protected abstract OperationResult ExecuteTarget(IEntity caster, IEntity unit, in AbilityEntities entities, IOperationProcessor processor);

    /// <summary>
    /// Gives either one fixed amount or a range. Pass entities whose active target is the unit
    /// being hit, or formulas that look at the target will calculate for another one.
    /// </summary>
    protected HitDamage GetDamage(IEntity caster, in AbilityEntities entities)
    {
        // This test comes first, so that a caster who deals maximum damage gets the upper bound as
        // a single amount and no range is left to choose from. With a formula from 10 to 20 that
        // is 20.
        if (caster.IsAttackMaxOutDamage(state)) return new(amount.CalculateMax(entities, PreviousResult));
        if (amount.IsSimple()) return new(amount.Calculate(entities, PreviousResult));
        // A formula that isn't simple has separate bounds. Both are passed on, 10 and 20 for
        // example, and no value between them is picked here.
        var minimum = amount.CalculateMin(entities, PreviousResult);
        return new(minimum, amount.CalculateMax(entities, PreviousResult), null);
    }

    /// <summary>
    /// NO_ENTITY stands for no override, both when no selector was given and when it finds no unit.
    /// </summary>
    protected EntityId GetOverrideKillerId(in AbilityEntities entities) => overrideKiller?.SelectUnit(entities)?.Id ?? EntityId.NO_ENTITY;

    /// <summary>
    /// Static and internal so that DirectDamageBehaviour, which doesn't derive from this class,
    /// publishes the same notice. The id travels as an int because it is stored as a tag value.
    /// </summary>
    internal static void InformOfEmptyTarget(EntityId tileId, IOperationProcessor processor) =>
        processor.Inform(new() { [TagKey.Damage_Empty_Target_Tile_Id] = (int)tileId });
}

/// <summary>Deals ability damage.</summary>
public sealed class AbilityDamageBehaviour(
    IMatchState state, ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, AbilityOrEffect abilityOrEffect,
    AbilityDamageBehaviourOptions options) : ADamageBehaviour(state, target, amount, options.OverrideKiller)
{
    /// <summary>
    /// Stays null when the primary constructor is used directly, and the operation then receives no
    /// damage type.
    /// </summary>
    private readonly DamageType? _damageType;

    /// <summary>
    /// Runs the primary constructor first and then sets the type, which is the only difference
    /// between the two.
    /// </summary>
    public AbilityDamageBehaviour(
        IMatchState state, ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, AbilityOrEffect abilityOrEffect, DamageType damageType,
        AbilityDamageBehaviourOptions options) : this(state, caster, target, amount, abilityOrEffect, options) => _damageType = damageType;

    /// <summary>
    /// A missing caster isn't checked here, since ExecuteTargets returns an empty result for null.
    /// </summary>
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor) =>
        ExecuteTargets(caster.SelectFirst(entities), entities, processor);

    protected override OperationResult ExecuteTarget(IEntity attacker, IEntity unit, in AbilityEntities entities, IOperationProcessor processor)
    {
        // A copy with this unit as active target, so that amount, profile and number of hits are
        // worked out anew for each target. The override killer is still selected from the
        // unchanged entities, and is thus independent of which unit is being hit. Without a
        // formula for hits there is one hit.
        var forTarget = entities with { ActiveTarget = unit };
        return processor.AbilityDamage(attacker, unit, abilityOrEffect, new()
        {
            Damage = GetDamage(attacker, forTarget),
            DamageType = _damageType,
            DamageProfile = options.DamageProfile?.Select(forTarget),
            Hits = options.Hits?.Calculate(forTarget) ?? 1,
            ArmorFirst = options.ArmorFirst,
            IsOutsideAttack = options.IsOutsideAttack,
            ForceOverkill = options.ForceOverkill,
            OverrideKillerId = GetOverrideKillerId(entities),
            TriggeringAbility = entities.TriggerAbilityOrEffect ?? ActiveAbilityType.None,
        });
    }
}

/// <summary>Deals attack damage, with critical hits, blocks and additional hits.</summary>
/// <param name="hits">The number of hits; null for that of the caster's weapon.</param>
public sealed class AttackDamageBehaviour(
    IMatchState state, ITargetsSelector caster, ITargetsSelector target, IAmountFormula amountFormula, IDamageProfileSelector damageProfile,
    IAmountFormula hits, AbilityOrEffect abilityOrEffect, AttackDamageBehaviourOptions? options = null)
    : ADamageBehaviour(state, target, amountFormula, options?.OverrideKiller)
{
    /// <summary>
    /// Missing options become the default value, in which there is no cap and all switches are off.
    /// </summary>
    private readonly AttackDamageBehaviourOptions _options = options ?? default;

    /// <inheritdoc cref="AttackDamageBehaviour(IMatchState, ITargetsSelector, ITargetsSelector, IAmountFormula, IDamageProfileSelector, IAmountFormula, AbilityOrEffect, AttackDamageBehaviourOptions?)"/>
    public AttackDamageBehaviour(
        IMatchState state, ITargetsSelector caster, ITargetsSelector target, IAmountFormula amountFormula, DamageProfileType? damageProfile,
        IAmountFormula hits, AbilityOrEffect abilityOrEffect, AttackDamageBehaviourOptions? options = null)
        : this(state, caster, target, amountFormula, new DirectDamageProfileSelector(damageProfile), hits, abilityOrEffect, options) { }

    /// <summary>
    /// Takes the caster as an actor with UnitSelectionType.Any, unlike AbilityDamageBehaviour,
    /// which takes the first entity selected.
    /// </summary>
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor) =>
        ExecuteTargets(caster.SelectActor(entities, UnitSelectionType.Any), entities, processor);

    protected override OperationResult ExecuteTarget(IEntity attacker, IEntity unit, in AbilityEntities entities, IOperationProcessor processor)
    {
        // Amount and number of hits depend on the unit being hit, so they are calculated from this
        // copy.
        var forTarget = entities with { ActiveTarget = unit };
        var profile = damageProfile?.Select(entities);
        var damage = GetDamage(attacker, forTarget);
        // The cap must be set before the damage is wrapped for the operation below. Without a cap
        // formula the damage keeps what GetDamage returned.
        if (_options.CappedAmountFormula is { } cap) damage.CapDamage = cap.Calculate(entities, PreviousResult);
        return processor.AttackDamage(attacker, unit, abilityOrEffect, new(damage)
        {
            DamageProfile = profile,
            WeaponHits = hits?.Calculate(forTarget),
            OverrideKillerId = GetOverrideKillerId(entities),
            TriggeringAbility = entities.TriggerAbilityOrEffect ?? ActiveAbilityType.None,
            BypassArmor = _options.BypassArmor,
            BypassHitModifiers = _options.PreventHitModifiers,
            PreventCrit = _options.PreventCrit,
            PreventBlock = _options.PreventBlock,
            ForceOverkill = _options.ForceOverkill,
            ForceCrit = _options.ForceCrit,
            IsOutsideAttack = _options.IsOutsideAttack,
            UseDamageSpread = _options.UseDamageSpread,
        });
    }
}

/// <summary>Takes a fixed amount of health from every unit, even from those that can't be targeted.</summary>
public sealed class DirectDamageBehaviour(
    IMatchState state, ITargetsSelector caster, ITargetsSelector target, IAmountFormula amountFormula, AbilityOrEffect abilityOrEffect,
    DirectBehaviourOptions options) : AbilityBehaviour
{
    /// <summary>
    /// Calls the operation with one plain number per unit. GetDamage isn't used, so there is
    /// neither a range nor a switch to maximum damage.
    /// </summary>
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var result = new OperationResult();
        // The operation needs an attacker, so without one the targets aren't even selected.
        if (caster.SelectFirst(entities) is not { } attacker) return result;
        foreach (var candidate in target.Select(entities))
        {
            if (candidate.GetUnit(state) is not { } unit)
            {
                ADamageBehaviour.InformOfEmptyTarget(candidate?.Id ?? EntityId.NO_ENTITY, processor);
                // A tile without a unit ends only this pass, and the remaining candidates are
                // still handled.
                continue;
            }
            // Calculated for each unit as active target. Without a formula the damage is 0, but
            // the operation is called all the same.
            var damage = amountFormula?.Calculate(entities with { ActiveTarget = unit }, PreviousResult) ?? 0;
            result.Combine(processor.DirectDamage(attacker, unit, damage, DamageProfileType.None, abilityOrEffect, options));
        }
        return result;
    }
}

/// <summary>
/// Damages a single machine, with a number of hits and a chance to destroy it, both handed to the
/// operation as calculated.
/// </summary>
public sealed class MachineDamageBehaviour(ITargetsSelector caster, ITargetsSelector target, IAmountFormula hits, IAmountFormula destroyChance)
    : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var attacker = caster.SelectActor(entities);
        var machine = target.SelectMachine(entities);
        // Both formulas are calculated before the test for a missing attacker or machine, so they
        // must cope with entities for which one of them isn't found.
        var amount = hits.Calculate(entities);
        var chance = destroyChance.Calculate(entities);
        return attacker == null || machine == null ? default
            : processor.MachineDamage(attacker, machine, hits: amount, destroyChance: chance, entities.CurrentAbilityOrEffect ?? ActiveAbilityType.None);
    }
}

/// <summary>Displays hits on the tiles, without any damage.</summary>
public sealed class AttackTilesBehaviour(ITargetsSelector tileSelector) : AbilityBehaviour
{
    /// <summary>
    /// Returns a default result because no damage comes of it. A selection without tiles simply
    /// displays nothing.
    /// </summary>
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var tile in tileSelector.SelectTiles(entities)) processor.AttackTile(tile);
        return default;
    }
}

/// <summary>Makes the next hit on the target miss.</summary>
public sealed class DiscardHitBehaviour(ITargetsSelector target) : AbilityBehaviour
{
    /// <summary>
    /// Takes a single unit. When none is selected, the default result is returned and no operation
    /// is called.
    /// </summary>
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor) =>
        target.SelectUnit(entities) is { } unit ? processor.DiscardHit(unit) : default;
}

/// <summary>Deals the hits that effects add to attacks.</summary>
public sealed class ExecuteAdditionalHitsWithDamageProfileTypeBehavior(
    ITargetsSelector caster, ITargetsSelector target, AbilityOrEffect source, IDamageProfileSelector damageProfileSelector, EffectType? onlyEffectType,
    bool excludeAdditionalHits) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Caster and target serve only as a condition here. The selected units aren't passed on,
        // since the operation gets the entities themselves.
        if (caster.SelectUnit(entities, UnitSelectionType.Any) == null || target.SelectUnit(entities, UnitSelectionType.Any) == null) return default;
        return processor.ExecuteAdditionalHitsWithDamageProfileType(
            entities, source, damageProfileSelector.Select(entities), onlyEffectType, excludeAdditionalHits);
    }
}

/// <summary>Adds hits to the unit's current series of hits.</summary>
public sealed class AddBonusHitsToCurrentHitGroupBehaviour(ITargetsSelector unit, IAmountFormula amount) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (unit.SelectUnit(entities) is not { } attacker) return default;
        var hits = amount.Calculate(entities);
        // Publishes the hits added by this call, not the total. With 1 hit pending and 2 added,
        // the tag holds 2 and the component ends at 3.
        processor.Inform(new() { [TagKey.Attack_Bonus_Hits] = hits });
        // Adds to the pending hits instead of replacing them, so that several bonuses in the same
        // series sum up.
        attacker.GetComponent<UnitComponent>().PendingBonusHits += hits;
        return default;
    }
}
