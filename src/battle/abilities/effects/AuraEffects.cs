/*
 * Defines effects bound to places on the battlefield: auras around a carrier, and a tile that
 * contaminates the unit on it. BaseEffect supplies the frame: ShouldBeActive tests the condition,
 * GetTargets collects the targets and Apply calls ApplyInternal for one of them. One object serves
 * all effects of its type, so whatever concerns a single effect comes in through the arguments.
 * AuraRows ties the two armour variants to their effect types, with bounds that keep them from
 * being active for the same number of auras.
 */
namespace KalnBattle;

// Auras that count their carriers, and the ground that they spoil.

/// <summary>Weakens the armour of those in the aura of carriers. How much depends on how many auras cover them.</summary>
public sealed class ContagionsOfOshpel_ArmorReduction_Effect(AbilityConstantType armorReductionConstant, int minAuraAmount, int maxAuraAmount)
    : AMutantStatModifierEffect(TriggeredAbilityType.ContagionsOfOshpel_AddEffect, isMultiply: true), IAuraEffect
{
    private const int MaxRange = 3;

    private readonly AbilityConstantType _armorReductionConstant = armorReductionConstant;
    private readonly int _minAuraAmount = minAuraAmount, _maxAuraAmount = maxAuraAmount;

    protected override bool CanBeImmuneTo => true;

    /// <summary>The aura grows with the turns that its carrier has started.</summary>
    public static int CalculateRange(IEntity unit) => CalculateRange(unit.GetStat(StatType.TurnsStarted, StatPart.Current));

    /// <inheritdoc cref="CalculateRange(IEntity)"/>
    public static int CalculateRange(int roundsInGame) => roundsInGame < 3 ? 1 : roundsInGame <= 4 ? 2 : MaxRange;

    public UnitTrait GetTrait() => UnitTrait.ContagionsOfOshpel;
    public IAmountFormula GetMaxRange() => DSL.Direct(MaxRange);
    public IAmountFormula GetCurrentRange() => GetRangeOnOwnerTurn(DSL.StatAmount(DSL.Owner, StatType.TurnsStarted));
    public IAmountFormula GetNextTurnRange() => GetRangeOnOwnerTurn(DSL.Sum(DSL.StatAmount(DSL.Owner, StatType.TurnsStarted), DSL.One));

    /// <summary>
    /// The same steps as in CalculateRange(int), as a formula: up to 2 turns give 1, 3 and 4 give
    /// 2, and from 5 on it is MaxRange. With 4 turns started, the current range is 2 and that of
    /// the next turn 3. Change both versions together, or they will disagree.
    /// </summary>
    private IAmountFormula GetRangeOnOwnerTurn(IAmountFormula numRounds) => DSL.ConditionalAmount(
        !DSL.AmountIsGreater(numRounds, DSL.Direct(2)), DSL.One,
        DSL.ConditionalAmount(!DSL.AmountIsGreater(numRounds, DSL.Direct(4)), DSL.Two, DSL.Direct(MaxRange)));

    /// <summary>
    /// Since this is not null, ShouldBeActive uses it instead of ActiveWhen. The team is that of
    /// the unit that added the effect, not that of the owner.
    /// </summary>
    protected override AbilityTrigger CreateActiveCondition(IEntity effect, IEntity owner)
    {
        var team = GetSourceUnit(effect).GetCurrentTeamId(State);
        // Both variants ask for the first effect type, so they compare the same count with their
        // bounds: 1 activates the first variant, 3 the second, 0 neither.
        var auras = Query.GetTeamActiveAuraAmount(EffectType.ContagionsOfOshpel_ArmorReduction1, team, owner);
        return auras >= _minAuraAmount && auras <= _maxAuraAmount ? DSL.Yes : DSL.No;
    }

    protected override StatType GetStatModificationStat(IEntity owner, IEntity target, IEntity effect) => StatType.FixedArmor;
    protected override int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect) => Config.GetNumberConstant(_armorReductionConstant);
    protected override bool GetIsStatModificationHidden(IEntity owner, IEntity target, IEntity effect) => false;
}

/// <summary>Friends near a carrier of the hive do not tire.</summary>
public sealed class SynapseEffect() : BaseEffect((AbilityOrEffect)EffectType.Synapse_Effect, UnitEffectType.Positive), IAuraEffect
{
    private const int Range = 2;

    public override int Priority => 1000;

    /// <summary>
    /// Forced, Simulation and Custom refresh the effect as well, because ShouldRefreshForTrigger
    /// lets them pass before it looks at this list.
    /// </summary>
    protected override RefreshEffectTrigger[] GetRefreshTriggers() =>
        [RefreshEffectTrigger.UnitPositionChanged, RefreshEffectTrigger.EffectsChanged, RefreshEffectTrigger.UnitsChanged];

    public UnitTrait GetTrait() => UnitTrait.Synapse;
    public IAmountFormula GetMaxRange() => DSL.Direct(Range);
    public IAmountFormula GetCurrentRange() => DSL.Direct(Range);
    public IAmountFormula GetNextTurnRange() => DSL.Direct(Range);

    protected override TargetsSelector Targets
    {
        get
        {
            var friends = DSL.SurroundingFriends(DSL.Owner, Range, unique: true);
            // The groups overlap: a Vharrids unit without Synapse but with BattleFatigue is in two
            // of them. Unique keeps it from being a target twice.
            return DSL.Unique(
                DSL.UnitsWithTrait(friends, UnitTrait.BattleFatigue) + DSL.UnitsWithTrait(friends, UnitTrait.InstinctiveBehaviour)
                + DSL.UnitsWithoutTrait(DSL.UnitsFromFaction(friends, UnitFaction.Vharrids), UnitTrait.Synapse));
        }
    }

    /// <summary>
    /// The part has this effect as its parent, so Revert removes it again through RemoveSubEffects
    /// when the target leaves the aura.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);
}

/// <summary>A tile that spoils the armour of those who stop or start a turn there.</summary>
public sealed class ContaminatedEffect : BaseEffect
{
    protected override bool CanBeImmuneTo => true;

    /// <summary>
    /// Keep these exclusions in step with AddEffectBehavior. That behaviour selects its units
    /// itself and does not call this method.
    /// </summary>
    public override bool EntityIsImmuneToEffect(IEntity entity) =>
        entity.HasTrait(UnitTrait.ContagionsOfOshpel) || entity.IsMechanical() || base.EntityIsImmuneToEffect(entity);

    /// <summary>
    /// Only the owner is passed on, as the behaviour finds the units through it. UnitIsClean is not
    /// asked here, so an existing contamination is replaced.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        ExecuteBehaviour(AddEffectBehavior(), new AbilityEntities(owner: owner));

    /// <summary>
    /// The first two events bypass the base method, and with it
    /// CreateHandleTriggerAbilitiesInternal and the removal trigger. After a move, the unit that
    /// moved must be the one on this tile, or moves elsewhere would set it off.
    /// </summary>
    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.UnitAfterMove => React(DSL.AreEqual(DSL.Actor, UnitOnTile) & UnitIsClean, AddEffectBehavior()),
            EventTriggerType.TurnStart_EffectActivation => React(UnitIsClean, AddEffectBehavior()),
            _ => base.CreateHandleTriggerAbilities(entities, effect, triggerType),
        };

    private TargetsSelector UnitOnTile => DSL.Units(DSL.Owner, unique: true);
    private AbilityTrigger UnitIsClean => !DSL.HasEffect(UnitOnTile, EffectType.Contaminated_Unit);

    /// <summary>A fresh contamination takes the place of an old one.</summary>
    private AbilityBehaviour AddEffectBehavior()
    {
        var units = UnitOnTile - DSL.MechanicalUnits(UnitOnTile);
        var exposed = DSL.UnitsWithoutTrait(DSL.UnitsWithoutTrait(units, UnitTrait.ContagionsOfOshpel), UnitTrait.Immune);
        // The removal has to come first: it goes by effect type and would otherwise take away the
        // contamination just added.
        return DSL.RemoveEffect(exposed, EffectType.Contaminated_Unit)
            & DSL.AddDynamicStatModifierEffect(exposed, EffectType.Contaminated_Unit, StatType.FixedArmor, DSL.TurnsFromRounds(1));
    }
}

public sealed class ContaminatedStatModifierEffect() : ADynamicStatModifierEffect(isMultiply: true)
{
    /// <summary>
    /// The configured number is negated, so 20 becomes -20.
    /// </summary>
    public override int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        -Query.GetEffectConfig(EffectConfigType.ContaminatedArmorReductionPct);
}

internal sealed class AuraRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        // The bounds include both ends. Together with the next row they cover each count from 1
        // upwards once; a changed bound here needs the matching change there.
        registrations.Add(EffectType.ContagionsOfOshpel_ArmorReduction1, () => new ContagionsOfOshpel_ArmorReduction_Effect(Const.armorReduction, 1, 1));
        registrations.Add(
            EffectType.ContagionsOfOshpel_ArmorReduction2, () => new ContagionsOfOshpel_ArmorReduction_Effect(Const.armorReduction2, 2, int.MaxValue));
    }
}
