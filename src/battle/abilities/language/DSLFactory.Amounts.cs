/*
 * Builds the formulas from which abilities take their numbers, together with conditions about
 * these numbers. Nearly all methods only wrap their arguments in a formula object or combine the
 * results of other methods into a tree. The numbers are worked out later, when the tree is
 * calculated with the entities of an event, so one formula can give different results as the
 * battle goes on. DrawnOnce differs: it calculates at once and keeps the number as a constant.
 * Formulas that need the battle, the configuration or random numbers get the factory's own state,
 * queries, database or random source, so trees from one factory share these.
 */
namespace KalnBattle;

// Methods for amounts, and for conditions about them.
public partial class DSLFactory
{
    // Constants, and numbers of the event
    public IAmountFormula Direct(int amount) => new DirectAmount(amount);
    /// <summary>
    /// Gives the same constant formula as Direct(int). Together with the overload for text it lets
    /// callers write Get for both kinds of persistent data key, numbers and strings.
    /// </summary>
    public IAmountFormula Get(int amount) => new DirectAmount(amount);
    /// <summary>
    /// Returns the concrete type instead of the interface, so the caller keeps access to what only
    /// this type offers. Each call makes a new object: formulas that are to share one changing
    /// amount must be given the same object.
    /// </summary>
    public MutableAmountFormula GetMutable(int amount) => new(amount);
    public IAmountFormula HealthDamageFromEvent() => new HealthDamageFromEvent();
    /// <summary>
    /// Turns an id into an amount, so that an entity can stand where a formula is expected, for
    /// example as the key or the value of persistent data, or on one side of a comparison.
    /// </summary>
    public IAmountFormula EntityId(ITargetsSelector entity) => new EntityIdAmount(entity);

    /// <summary>1 when the condition is met, else 0.</summary>
    public IAmountFormula TriggerBoolNumber(IAbilityTrigger trigger) => new TriggerBoolAmount(trigger);

    /// <summary>The amounts do not get the result of the previous behaviour; in <see cref="ConditionalAmount(IAbilityTrigger, IAmountFormula)"/> they do.</summary>
    public IAmountFormula If(IAbilityTrigger trigger, IAmountFormula ifAmount, IAmountFormula elseAmount) => new IfAmount(trigger, ifAmount, elseAmount);

    /// <summary>
    /// This formula and the next three take no arguments, so their numbers have to come from what
    /// is going on when they are calculated. Use them only in abilities that run during the
    /// movement or attack they ask about.
    /// </summary>
    public IAmountFormula MovementSteps() => new MovementStepFormula();
    public IAmountFormula CurrentHitIndex() => new CurrentHitIndexFormula();
    public IAmountFormula CurrentDamage() => new CurrentDamageFormula();
    public IAmountFormula FirstHitDamageInCurrentAttack() => new FirstHitDamageInCurrentAttackFormula();
    /// <summary>
    /// The selector runs when the formula is calculated, not when it is built, so the count follows
    /// units that have died or moved in the meantime.
    /// </summary>
    public IAmountFormula Count(ITargetsSelector selector) => new CountFormula(selector);
    public IAmountFormula Cache(IAmountFormula amount) => new CacheAmount(amount);

    /// <summary>
    /// The same damage for every hit: a number drawn now, or the maximum for a caster that always deals it. With <see cref="Cache(IAmountFormula)"/>, in contrast, each hit draws a number from the cached range.
    /// </summary>
    public IAmountFormula DrawnOnce(IAmountFormula damage, in AbilityEntities entities) =>
        Direct(entities.Caster.IsAttackMaxOutDamage(_state) ? damage.CalculateMax(entities) : damage.Calculate(entities));

    public LimitedAmount LimitedAmount(IAmountFormula limitedAmount, IAmountFormula amountToGiveAway) => new(limitedAmount, amountToGiveAway);
    /// <summary>
    /// Wraps fixed text for methods that expect a string formula, such as those that read or store
    /// persistent data under a text key.
    /// </summary>
    public IStringFormula Get(string s) => new DirectStringFormula(s);

    // Arithmetic
    public IAmountFormula Sum(IAmountFormula a, IAmountFormula b) => new SumAmount(a, b);
    /// <summary>
    /// The longer constructor of SumAmount has five places. Sums of three or four amounts fill the
    /// rest with null, so SumAmount has to keep treating null as no amount.
    /// </summary>
    public IAmountFormula Sum(IAmountFormula a, IAmountFormula b, IAmountFormula c) => new SumAmount(a, b, c, null, null);
    public IAmountFormula Sum(IAmountFormula a, IAmountFormula b, IAmountFormula c, IAmountFormula d) => new SumAmount(a, b, c, d, null);
    public IAmountFormula Sum(IAmountFormula a, IAmountFormula b, IAmountFormula c, IAmountFormula d, IAmountFormula e) => new SumAmount(a, b, c, d, e);
    /// <summary>
    /// Subtracts by adding b times -1: for 7 and 3 the tree is 7 + 3 * -1 = 4. Nothing here stops
    /// at 0, so 3 and 7 give -4; wrap the result in Max with Zero where a negative amount makes no
    /// sense, as NonLethalDamage does.
    /// </summary>
    public IAmountFormula Subtract(IAmountFormula a, IAmountFormula b) => Sum(a, Multiply(b, MinusOne));
    /// <summary>
    /// The difference has a sign and is not a distance between the numbers: 3 and 7 give -4, and
    /// swapping the arguments gives 4.
    /// </summary>
    public IAmountFormula Difference(IAmountFormula a, IAmountFormula b) => Subtract(a, b);
    public IAmountFormula Negative(IAmountFormula a) => Multiply(a, MinusOne);
    public IAmountFormula Multiply(IAmountFormula a, IAmountFormula b) => new MultiplyAmount(a, b);
    public IAmountFormula Double(IAmountFormula a) => new MultiplyAmount(a, Direct(2));

    public IAmountFormula Divide(IAmountFormula a, IAmountFormula b, RoundingRule roundingRule = RoundingRule.Default) => new DivideAmount(a, b, roundingRule);
    /// <summary>
    /// An odd amount has no whole half, so the rounding rule decides: 7 / 2 = 3.5 becomes 3 or 4.
    /// </summary>
    public IAmountFormula Half(IAmountFormula a, RoundingRule roundingRule = RoundingRule.Default) => new DivideAmount(a, Direct(2), roundingRule);
    public IAmountFormula Average(int a, int b) => Average(Direct(a), Direct(b));
    /// <summary>
    /// Adds first and halves once, so that rounding happens only once. For 3 and 5 this gives 8 / 2
    /// = 4, whereas halving each first would round both 1.5 and 2.5, and rounding down would then
    /// give 1 + 2 = 3. The default rounding rule applies, and callers cannot choose another.
    /// </summary>
    public IAmountFormula Average(IAmountFormula a, IAmountFormula b) => Half(Sum(a, b));
    public IAmountFormula Max(IAmountFormula a, IAmountFormula b) => new MaxAmount(a, b);
    public IAmountFormula Min(IAmountFormula a, IAmountFormula b) => new MinAmount(a, b);

    /// <summary>The dividend as a percentage of the divisor.</summary>
    public IAmountFormula Percent(IAmountFormula dividend, IAmountFormula divisor, RoundingRule roundingRule = RoundingRule.Default) =>
        new PercentFormula(dividend, divisor, roundingRule);

    public IAmountFormula PercentageOf(IAmountFormula amount, int percentage, RoundingRule roundingRule = RoundingRule.Default) =>
        PercentageOf(amount, Direct(percentage), roundingRule);

    /// <summary>
    /// Asks the reverse of Percent: PercentageOf(40, 150) is 60, while Percent(60, 40) is 150. The
    /// amount comes first and the percentage second; percentages above 100 enlarge the amount,
    /// which IncreasedAmount relies on.
    /// </summary>
    public IAmountFormula PercentageOf(IAmountFormula amount, IAmountFormula percentage, RoundingRule roundingRule = RoundingRule.Default) =>
        new PercentageOf(amount, percentage, roundingRule);

    /// <summary>
    /// Only an increase of at least 1 percent changes the amount: 25 on 40 gives 125 percent of 40
    /// = 50, while 0 or -25 leaves 40. Use ReducedAmount to lower an amount. The percentage stands
    /// in the tree twice, in the check and in the sum, so it should give the same number both
    /// times. As the choice is made with If, the amounts do not get the result of the previous
    /// behaviour.
    /// </summary>
    public IAmountFormula IncreasedAmount(IAmountFormula fullAmount, IAmountFormula increasePct, RoundingRule roundingRule = RoundingRule.Default) =>
        If(!AmountIsEqualOrGreater(increasePct, One), fullAmount, PercentageOf(fullAmount, Sum(OneHundred, increasePct), roundingRule));

    /// <summary>The amount less a percentage; it may fall below 0.</summary>
    public IAmountFormula ReducedAmount(IAmountFormula fullAmount, IAmountFormula reductionPct, RoundingRule roundingRule = RoundingRule.Default) =>
        PercentageOf(fullAmount, Sum(OneHundred, Multiply(reductionPct, MinusOne)), roundingRule);

    public IAmountFormula MultiplyPercentageRecursively(IAmountFormula value, IAmountFormula percentage, IAmountFormula times) =>
        new MultiplyPercentageRecursively(value, percentage, times);

    /// <summary>
    /// The short form for bonuses that are simply absent when the condition is not met: the result
    /// is then 0, which changes nothing in a sum but makes a product 0.
    /// </summary>
    public IAmountFormula ConditionalAmount(IAbilityTrigger abilityTrigger, IAmountFormula formulaTrue) =>
        ConditionalAmount(abilityTrigger, formulaTrue, Zero);

    /// <summary>
    /// The shorter forms end up here, so they also pass the result of the previous behaviour on to
    /// their amounts. Prefer this to If when an amount depends on that result.
    /// </summary>
    public IAmountFormula ConditionalAmount(IAbilityTrigger abilityTrigger, IAmountFormula formulaTrue, IAmountFormula formulaFalse) =>
        new ConditionalAmount(abilityTrigger, formulaTrue, formulaFalse);

    public IAmountFormula ConditionalAmount(IAbilityTrigger abilityTrigger, int amountTrue, int amountFalse) =>
        ConditionalAmount(abilityTrigger, Direct(amountTrue), Direct(amountFalse));

    public IAmountFormula RandomAmount(int min, int max) => RandomAmount(Direct(min), Direct(max));
    /// <summary>
    /// Nothing is drawn here. The formula keeps the shared random source and draws when it is
    /// calculated, so calculating it twice can give two different numbers. Pass it through
    /// DrawnOnce when several steps must see the same number.
    /// </summary>
    public IAmountFormula RandomAmount(IAmountFormula min, IAmountFormula max) => new RandomAmount(min, max, _random);

    public IAmountFormula RandomAmountThatDivides(IAmountFormula min, IAmountFormula max, IAmountFormula total) =>
        new RandomAmountThatDividesFormula(min, max, total, _random);

    // Configuration, levels and stats. A variable depends on the level at which the ability is held, a constant does not.
    public IAmountFormula ConfigConst(AbilityConstantType constantType, AbilityConfiguration config) => new ConfigAmount(config, constantType);

    /// <summary>A constant from the configuration of the unit's ability. It is the same for all units.</summary>
    public IAmountFormula ConfigConst(ActiveAbilityType abilityType, ITargetsSelector unit, AbilityConstantType variableType) =>
        new ConfigAmount(abilityType, _abilitiesDatabase, unit, variableType);

    /// <inheritdoc cref="ConfigConst(ActiveAbilityType, ITargetsSelector, AbilityConstantType)"/>
    public IAmountFormula ConfigConst(TriggeredAbilityType abilityType, ITargetsSelector unit, AbilityConstantType variableType) =>
        new ConfigAmount(abilityType, _abilitiesDatabase, unit, variableType);

    /// <summary>
    /// Needs no unit, because a constant does not depend on who holds the ability or at which
    /// level. The ability type alone is enough to find the configuration.
    /// </summary>
    public IAmountFormula ConfigConst(TriggeredAbilityType abilityType, AbilityConstantType constantType) =>
        new ConfigAmount(abilityType, _abilitiesDatabase, constantType);

    /// <summary>
    /// For callers that already hold the ability's state, and with it the level. Where the state
    /// must first be found from the entities, use the next overload.
    /// </summary>
    public IAmountFormula ConfigVar(AbilityVariableType variableType, AbilityState abilityState, AbilityConfiguration config) =>
        new ConfigAmount(config, abilityState, variableType);

    /// <summary>
    /// Takes a selector instead of a ready state, for example one from AbilityState or
    /// AbilityStateFromLevel, so the level can depend on the owner or on another formula.
    /// </summary>
    public IAmountFormula ConfigVar(AbilityVariableType variableType, IAbilityStateSelector abilityState, AbilityConfiguration config) =>
        new ConfigAmount(_battleQuery, config, abilityState, variableType);

    /// <summary>A variable at the unit's level of the ability; 0 when the unit does not have it.</summary>
    public IAmountFormula ConfigVar(TriggeredAbilityType abilityType, ITargetsSelector unit, AbilityVariableType variableType) =>
        new ConfigAmount(abilityType, _abilitiesDatabase, unit, variableType);

    /// <inheritdoc cref="ConfigVar(TriggeredAbilityType, ITargetsSelector, AbilityVariableType)"/>
    public IAmountFormula ConfigVar(ActiveAbilityType abilityType, ITargetsSelector unit, AbilityVariableType variableType) =>
        new ConfigAmount(abilityType, _abilitiesDatabase, unit, variableType);

    public IAmountFormula AbilityModification(ITargetsSelector unit, AbilityVarOrConst varOrConst) => new AbilityModificationAmount(varOrConst, unit);
    public IAmountFormula AbilityLevelAmount(ITargetsSelector unit, AbilityType abilityType) => new AbilityLevelAmount(unit, abilityType);
    public IAmountFormula PrimaryActiveAbilityLevelAmount(ITargetsSelector unit) => new PrimaryActiveAbilityLevelAmount(unit);
    public IAmountFormula PlayerAverageUnitLevel(ITargetsSelector player) => new PlayerAverageUnitLevelFormula(_state, player);
    public IAmountFormula AbilityLevelFromPlayerCurrentRarity(ITargetsSelector player) => new AbilityLevelFromPlayerCurrentRarityFormula(_battleQuery, player);
    public IAmountFormula EffectLevel(ITargetsSelector effect) => new EffectLevelFormula(effect);

    /// <summary>The sum of the stat over all units.</summary>
    /// <param name="modificationEntity">The source of the modification, when that part of the stat is read.</param>
    public IAmountFormula StatAmount(
        ITargetsSelector unit, StatType statType, StatPart statPart = StatPart.Current, ITargetsSelector? modificationEntity = null,
        UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new StatAmountFormula(unit, statType, statPart, modificationEntity, selectionType);

    public IAmountFormula MultiStatValueFromEffect(ITargetsSelector unit, EffectType effectType, StatType stat) =>
        new MultiStatValueFromEffectFormula(_state, unit, effectType, stat);

    /// <summary>The current change of the stat by the effect.</summary>
    public IAmountFormula CurrentStatModifierAmount(ITargetsSelector targets, EffectType effectType, StatType statType) =>
        new CurrentStatModifierAmountFormula(_effectsQuery, targets, effectType, statType);

    /// <summary>
    /// Reads the current attack stat with the widest selection, so dead and untargetable units
    /// count too, unlike with the default of StatAmount. An ability can thus still use the damage
    /// of a unit that has just died. For several units the result is their sum.
    /// </summary>
    public IAmountFormula NormalAttackDamage(ITargetsSelector unit) => StatAmount(unit, StatType.Attack, selectionType: UnitSelectionType.Any);

    /// <summary>The damage, limited so that the target keeps 1 health.</summary>
    public IAmountFormula NonLethalDamage(ITargetsSelector target, IAmountFormula damage) =>
        Min(Max(Sum(StatAmount(target, StatType.Health), Multiply(One, MinusOne)), Zero), damage);

    /// <param name="effectType">The effect that gives the bonus. If the unit has it already, its movement includes the bonus.</param>
    public IAmountFormula UnitMovementRangeWithBonus(ITargetsSelector unit, EffectType effectType, IAmountFormula movementBonus)
    {
        // One formula serves both branches below. It reads the current stat, so it already
        // contains the bonus when the effect is active.
        var movement = StatAmount(unit, StatType.Movement);
        // Keeps the bonus from counting twice. With a movement of 5 and a bonus of 2, a unit
        // without the effect gets 5 + 2 = 7; once it has the effect, its stat is already 7 and is
        // returned as it is. Pass a single unit: the movement of several is summed, but the bonus
        // is added only once.
        return If(HasEffect(unit, effectType), movement, Sum(movement, movementBonus));
    }

    // What units have done and suffered in the battle so far
    public IAmountFormula TotalRepairActionsAmount(ITargetsSelector unit) => new TotalRepairActionsAmountFormula(unit);
    public IAmountFormula TimesRepaired(ITargetsSelector target) => new TimesRepairedFormula(target);
    public IAmountFormula LastAttackDamageMade(ITargetsSelector unit) => new LastAttackMadeDamageFormula(unit);

    /// <inheritdoc cref="TotalDamageDealtFormula"/>
    public IAmountFormula TotalDamageDealt(ITargetsSelector unit, ITargetsSelector? target = null) => new TotalDamageDealtFormula(unit, target);

    public IAmountFormula LastHitDamageTakenLastTurn(ITargetsSelector unit) => new LastHitDamageTakenLastTurnFormula(unit);
    public IAmountFormula TotalAttacksMade(ITargetsSelector unit) => new TotalAttacksMadeFormula(unit);
    public IAmountFormula UnitsDefeated(ITargetsSelector units) => new UnitsDefeatedFormula(units);
    public IAmountFormula UnitsDefeatedIn(ITargetsSelector units, bool melee) => new UnitsDefeatedInFormula(units, melee);
    public IAmountFormula CriticalHitsThisTurn(ITargetsSelector unit) => new CriticalHitsThisTurnFormula(unit);

    /// <inheritdoc cref="TimesReceivedAttackedThisTurnFormula"/>
    public IAmountFormula TimesReceivedAttackedThisTurn(ITargetsSelector unit, ITargetsSelector? attacker = null, bool onlyCrit = false) =>
        new TimesReceivedAttackedThisTurnFormula(unit, attacker, onlyCrit);

    /// <summary>
    /// Counts from the attacker's side, whereas TimesReceivedAttackedThisTurn counts from the side
    /// of the unit that was attacked.
    /// </summary>
    public IAmountFormula TimesAttackMadeThisTurn(ITargetsSelector attacker) => new AmountOfAttacksMadeThisTurnFormula(attacker);
    public IAmountFormula TilesMovedThisTurn(ITargetsSelector unit) => new TilesMovedThisTurnFormula(unit);
    public IAmountFormula TilesMovedLastTurn(ITargetsSelector unit) => new TilesMovedLastTurnFormula(unit);
    public IAmountFormula TotalTimesAttacked(ITargetsSelector unit) => new TotalTimesAttackedFormula(unit);
    public IAmountFormula TotalTurnsWithAttacksMade(ITargetsSelector unit) => new TotalTurnsWithAttacksMadeFormula(unit);

    /// <summary>
    /// The cast selects the overload of Direct that makes an ability selector, so a fixed ability
    /// and a selected one go through the same formula.
    /// </summary>
    public IAmountFormula TotalActiveAbilityUsed(ITargetsSelector unit, ActiveAbilityType type) =>
        TotalActiveAbilityUsed(unit, Direct((AbilityOrEffect)type));

    /// <summary>
    /// The selector allows an ability that differs from unit to unit: with
    /// UnitNormalAttackType(unit) this counts the uses of the unit's own normal attack.
    /// </summary>
    public IAmountFormula TotalActiveAbilityUsed(ITargetsSelector unit, IAbilityTypeSelector ability) => new TotalActiveAbilityUsedFormula(unit, ability);

    /// <summary>The number of hits after the unit was already dead.</summary>
    public IAmountFormula NumLeftOverHits(ITargetsSelector unit, AbilityOrEffect abilityOrEffect) => new NumLeftOverHitsFormula(unit, abilityOrEffect);

    // Turns
    public IAmountFormula RoundsStarted(ITargetsSelector unit) => new RoundsStartedFormula(unit);
    public IAmountFormula CurrentPlayerTurnsStarted() => new CurrentPlayerTurnsStartedFormula(_state);
    /// <summary>
    /// Takes the player from the unit, so it also works during another player's turn.
    /// CurrentPlayerTurnsStarted has no unit and follows the player whose turn it is.
    /// </summary>
    public IAmountFormula PlayerTurnsStarted(ITargetsSelector unit) => new UnitsPlayerTurnsStartedFormula(_state, unit);
    public IAmountFormula PlayerTurnOrder(ITargetsSelector entity) => new PlayerTurnOrderFormula(_state, _battleQuery, entity);
    public IAmountFormula UnitTurnsStarted(ITargetsSelector unit) => new UnitTurnsStartedFormula(unit);
    public IAmountFormula TurnDefeated(ITargetsSelector unit) => new TurnDefeatedFormula(_state, unit);
    public IAmountFormula TotalTurnsFinished() => new TotalTurnsFinishedFormula(_state);

    /// <summary>The rounds as a number of turns, in which effects count their duration: each player's turn is one.</summary>
    public IAmountFormula TurnsFromRounds(int rounds) => new TurnsFromRoundsFormula(_battleQuery, rounds);

    /// <inheritdoc cref="TurnsFromRounds(int)"/>
    public IAmountFormula TurnsFromRounds(IAmountFormula rounds) => new TurnsFromRoundsFormula(_battleQuery, rounds);

    /// <summary>
    /// A round has one turn for each player, and the extra 1 is there because the current turn
    /// counts as well. With two players this is 2 + 1 = 3: the current turn, the opponent's turn
    /// and the current player's next turn. Without the extra turn, an effect would end before that
    /// next turn.
    /// </summary>
    public IAmountFormula TurnsUntilEndOfCurrentPlayersNextTurn() => Sum(TurnsFromRounds(1), Direct(1));
    public IAmountFormula TurnsUntilUnitOwnerTurn(ITargetsSelector unit) => new TurnsUntilUnitOwnerTurnFormula(_state, unit, _battleQuery);

    // Weapons and predictions. The hits of an attack include the unit's extra hits, those of a weapon do not.
    public IAmountFormula RangedAttackHits(ITargetsSelector unit) => new AttackHitsFormula(_battleQuery, unit, isRanged: true);
    public IAmountFormula MeleeAttackHits(ITargetsSelector unit) => new AttackHitsFormula(_battleQuery, unit, isRanged: false);

    /// <summary>
    /// Adjacency alone chooses between melee and ranged hits, and it is checked when the formula is
    /// calculated, so the result can change after either unit moves. The check uses the default
    /// selection of IsAdjacent, which looks only at units that are alive and targetable.
    /// </summary>
    public IAmountFormula AttackHits(ITargetsSelector unit, ITargetsSelector target) =>
        ConditionalAmount(IsAdjacent(unit, target), MeleeAttackHits(unit), RangedAttackHits(unit));

    public IAmountFormula RangedWeaponHits(ITargetsSelector unit) => new WeaponHitsFormula(_battleQuery, unit, isRanged: true);
    public IAmountFormula MeleeWeaponHits(ITargetsSelector unit) => new WeaponHitsFormula(_battleQuery, unit, isRanged: false);
    public IAmountFormula WeaponHighestHits(ITargetsSelector unit) => new HighestHitsFormula(unit);

    /// <summary>The number of hits after the bonuses of attacker and defender.</summary>
    public IAmountFormula AttackHitsWithModifiers(ITargetsSelector attacker, ITargetsSelector defender, IAmountFormula hits) =>
        new AttackHitsWithModifiersFormula(_battleQuery, attacker, defender, hits);

    /// <summary>
    /// The tile is given apart from the unit, so the range can also be asked for a tile on which
    /// the unit does not stand, for example before it moves there.
    /// </summary>
    public IAmountFormula NormalAttackRange(ITargetsSelector unit, ITargetsSelector unitTile) =>
        new NormalAttackRangeFormula(_state, _battleQuery, _targetingQuery, unit, unitTile);

    /// <summary>
    /// Neither this formula nor the next takes a unit. The attack has to come from what is going on
    /// when they are calculated, so use them only in abilities that run during an attack.
    /// </summary>
    public IAmountFormula AttackPiercingRatio() => new AttackPiercingRatioFormula(_battleQuery);
    public IAmountFormula AttackWeaponRange() => new AttackWeaponRangeFormula(_state, _battleQuery);

    /// <inheritdoc cref="KalnBattle.DamagePredictionFormula"/>
    public IAmountFormula DamagePredictionFormula(
        ITargetsSelector attacker, ITargetsSelector defender, IAbilityTypeSelector ability, IAmountFormula damage, IAmountFormula hits,
        DamageProfileType damageProfileType, bool prioritizeKills) =>
        new DamagePredictionFormula(_state, _battleQuery, attacker, defender, ability, damage, hits, damageProfileType, prioritizeKills);

    // The board
    public IAmountFormula AverageDistance(ITargetsSelector a, ITargetsSelector b) => new AverageDistanceFormula(_battleQuery, a, b);
    public IAmountFormula MinDistance(ITargetsSelector a, ITargetsSelector b) => new MinDistanceFormula(a, b);

    public IAmountFormula MinPathLength(ITargetsSelector unit, ITargetsSelector from, ITargetsSelector to) =>
        new MinPathLengthFormula(_battleQuery, unit, from, to);

    public IAmountFormula UnitsTeamId(ITargetsSelector unit) => new TeamIdFormula(_state, unit);
    public IAmountFormula UnitRow(ITargetsSelector unit) => new UnitRowFormula(_state, unit);
    public IAmountFormula RowWithMostUnits(ITargetsSelector unit, bool onlyEnemies) => new RowWithMostUnits(_state, _battleQuery, unit, onlyEnemies);

    /// <summary>
    /// The range is that of one fixed effect type; if the aura is ever carried by another effect,
    /// this must change with it. The default selection includes units that are alive but not
    /// targetable, unlike the default of StatAmount.
    /// </summary>
    public IAmountFormula ContagionsOfOshpelRange(
        ITargetsSelector unit, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAlive, bool isNextTurn = false) =>
        new AuraEffectRangeFormula(_effectsQuery, unit, EffectType.ContagionsOfOshpel_ArmorReduction1, unitSelectionType, isNextTurn);

    public IVectorFormula VectorFromAdjacentTo(ITargetsSelector from, ITargetsSelector to, int length = 1) =>
        new FromToVectorFormula(from, to, _battleQuery, length);

    public IVectorFormula RotateVector(IVectorFormula vector, RelativeDirection rotateBy) => new RotateVectorFormula(vector, rotateBy);
    public IVectorFormula UnitCurrentDirection(ITargetsSelector unit) => new UnitCurrentDirectionFormula(unit);
    public IVectorFormula DirectionTo(ITargetsSelector from, ITargetsSelector to) => new DirectionToFormula(from, to, _state);

    // Persistent data of units, initially 0. The ability only tells whether the data of active or of triggered abilities is meant.
    public IAmountFormula GetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula key) =>
        new GetPersistentDataFormula(abilityType, unit, key);

    /// <summary>
    /// The key and the kind of ability must match those with which the value was stored. As the
    /// ability only tells active from triggered, two triggered abilities that use the same key on
    /// the same unit read and overwrite the same value, so keys must differ between them.
    /// </summary>
    public IAmountFormula GetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key) =>
        new GetPersistentDataFormula(abilityType, unit, key);

    public IAmountFormula GetPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, string key) => GetPersistentData(abilityType, unit, Get(key));

    /// <summary>
    /// Reads a stored number as a flag and fits the overload of SetPersistentData that stores 1 or
    /// 0. Data that was never set is 0 and so does not meet the condition; a counter of 3 does, and
    /// a negative number does not.
    /// </summary>
    public AbilityTrigger IsPersistentData(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key) =>
        AmountIsGreater(GetPersistentData(abilityType, unit, key), Zero);

    /// <summary>
    /// Looks in the lists that AddToPersistentDataList fills. These have numbers as keys, so there
    /// is no form with a text key.
    /// </summary>
    public AbilityTrigger IsInPersistentDataList(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula key, IAmountFormula value) =>
        new IsInPersistentDataListTrigger(abilityType, unit, key, value);

    // The number of times that enhancements apply
    public IAmountFormula EnhancementStackForTarget(ITargetsSelector enhancementAbilityEntity, ITargetsSelector unit) =>
        new EnhancementStackForTargetFormula(enhancementAbilityEntity, unit);

    public IAmountFormula EnhancementStack(ITargetsSelector enhancementAbilityEntity) => new EnhancementStackFormula(enhancementAbilityEntity, Logger);

    // Conditions about amounts
    public AbilityTrigger AmountIsZero(IAmountFormula amount) => !AmountIsEqualOrGreater(amount, One);
    /// <summary>
    /// The exact opposite of AmountIsZero, which asks for less than 1 and is therefore also met by
    /// negative amounts. Amounts are whole numbers, so one of the two holds and the other does not:
    /// for -2 and 0 it is AmountIsZero, from 1 on it is this one.
    /// </summary>
    public AbilityTrigger AmountIsGreaterThanZero(IAmountFormula amount) => AmountIsGreater(amount, Zero);

    /// <summary>
    /// Pass another selection type when a dead or untargetable unit must count, for example in an
    /// ability that reacts to the defeat of a neighbour.
    /// </summary>
    public AbilityTrigger IsAdjacent(
        ITargetsSelector selector1, ITargetsSelector selector2, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new IsAdjacentAbilityTrigger(selector1, selector2, selectionType, _battleQuery);

    /// <summary>
    /// Lets a fixed ability stand where a selector is expected. An ActiveAbilityType has to be cast
    /// to AbilityOrEffect first, as the callers do.
    /// </summary>
    public IAbilityTypeSelector Direct(AbilityOrEffect abilityOrEffect) => new DirectAbilitySelector(abilityOrEffect);

    /// <summary>
    /// Joins a condition and a behaviour, usually both built with this factory, into one ability.
    /// Neither is run here. The ability gets the factory itself as well as the state and the
    /// operation processor, so it works on the same battle as the formulas inside it.
    /// </summary>
    public ITriggeredAbility Triggered(IAbilityTrigger trigger, IAbilityBehaviour behaviour) =>
        new Language.TriggeredAbility(trigger, behaviour, null, this, _state, _battleQuery, _operationProcessor, _effectsDatabase);
}
