/*
 * Reduces the armour of units near a carrier through an aura that widens from one tile to three.
 * The range methods work from the carrier's count of started turns, once as plain numbers and once
 * as formulas. CreateActiveCondition then compares the auras that cover a unit with the limits
 * given to the constructor, and an effect outside its limits stays inactive. The armour change
 * itself is a configured constant, applied as a multiplier.
 */
namespace KalnBattle;

/// <summary>Lowers the armour of units in the aura of carriers, by an amount that depends on how many auras cover them.</summary>
public sealed class ContagionsOfOshpel_ArmorReduction_Effect(AbilityConstantType armorReductionConstant, int minAuraAmount, int maxAuraAmount)
    : AMutantStatModifierEffect(TriggeredAbilityType.ContagionsOfOshpel_AddEffect, isMultiply: true), IAuraEffect
{
    private const int MaxRange = 3;

    private readonly AbilityConstantType _armorReductionConstant = armorReductionConstant;
    private readonly int _minAuraAmount = minAuraAmount, _maxAuraAmount = maxAuraAmount;

    protected override bool CanBeImmuneTo => true;

    /// <summary>The range of the aura, which grows with the turns that the carrier has started.</summary>
    public static int CalculateRange(IEntity unit) => CalculateRange(unit.GetStat(StatType.TurnsStarted, StatPart.Current));

    /// <inheritdoc cref="CalculateRange(IEntity)"/>
    public static int CalculateRange(int roundsInGame) => roundsInGame < 3 ? 1 : roundsInGame <= 4 ? 2 : MaxRange;

    public UnitTrait GetTrait() => UnitTrait.ContagionsOfOshpel;
    public IAmountFormula GetMaxRange() => DSL.Direct(MaxRange);
    public IAmountFormula GetCurrentRange() => GetRangeOnOwnerTurn(DSL.StatAmount(DSL.Owner, StatType.TurnsStarted));
    /// <summary>
    /// Adds one to the turn count before the lookup: after 2 started turns the current range is 1,
    /// but this gives 2.
    /// </summary>
    public IAmountFormula GetNextTurnRange() => GetRangeOnOwnerTurn(DSL.Sum(DSL.StatAmount(DSL.Owner, StatType.TurnsStarted), DSL.One));

    /// <summary>
    /// Must keep the same steps as CalculateRange, which tests "less than 3" where this tests "not
    /// greater than 2". Up to 2 turns give 1, 3 and 4 give 2, and 5 or more give MaxRange.
    /// </summary>
    private IAmountFormula GetRangeOnOwnerTurn(IAmountFormula numRounds) => DSL.ConditionalAmount(
        !DSL.AmountIsGreater(numRounds, DSL.Direct(2)), DSL.One,
        DSL.ConditionalAmount(!DSL.AmountIsGreater(numRounds, DSL.Direct(4)), DSL.Two, DSL.Direct(MaxRange)));

    protected override AbilityTrigger CreateActiveCondition(IEntity effect, IEntity owner)
    {
        var team = GetSourceUnit(effect).GetCurrentTeamId(State);
        // Counts by ArmorReduction1 whatever constant this instance uses, so instances with
        // different limits compare against the same number. Both limits are inclusive: with 2 and
        // 3, the effect is active under 2 or 3 auras and inactive under 1 or 4.
        var auras = Query.GetTeamActiveAuraAmount(EffectType.ContagionsOfOshpel_ArmorReduction1, team, owner);
        return auras >= _minAuraAmount && auras <= _maxAuraAmount ? DSL.Yes : DSL.No;
    }

    protected override StatType GetStatModificationStat(IEntity owner, IEntity target, IEntity effect) => StatType.FixedArmor;
    protected override int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect) => Config.GetNumberConstant(_armorReductionConstant);
    protected override bool GetIsStatModificationHidden(IEntity owner, IEntity target, IEntity effect) => false;
}
