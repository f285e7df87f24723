/*
 * Holds area attacks that differ in when they choose their units. Those with CreateBehaviour
 * return one combined behaviour, while those with ExecuteBehaviour hand one or more to Execute,
 * and separate calls let a later step work on the outcome of an earlier one. The public selectors
 * supply the tiles and units for these methods. Where a public formula is an average, the strike
 * itself uses the MinMax counterpart instead, so a change to one has to be made in the other too.
 */
namespace KalnBattle;

// Abilities that strike many at once, around the caster or around the target.

/// <summary>Bolts strike enemies in range at random, summons first and twice as hard.</summary>
public sealed class NaturesStrikeAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    public TargetsSelector GetEnemiesSelector() => DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true);
    public TargetsSelector GetEnemySummonsSelector() => DSL.UnitsWithTrait(GetEnemiesSelector(), UnitTrait.Summon);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var damage = MinMaxDamage(abilityState);
        // The chain has no first target, and its selector ignores the last one struck, so each
        // bolt chooses afresh: a summon if there is one, otherwise any enemy in range. Both repeat
        // options are on, so a lone enemy can take all the bolts. A bolt of 7 does 14 to a summon.
        return DSL.ChainAbilityDamage(
            DSL.None(), _ => GetEnemySummonsSelector().Otherwise(GetEnemiesSelector()),
            DSL.RandomAmount(Variable(Var.minProjectiles, abilityState), Variable(Var.maxProjectiles, abilityState)),
            DSL.ConditionalAmount(DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Summon), DSL.Double(damage), damage), AbilityType, null, DamageType.Magical,
            new ChainBehaviourOptions { CanRepeatTarget = true, CanRepeatSameTargetDirectly = true });
    }
}

/// <summary>Strikes all enemies in range, those in the dark harder, and takes summons out of play for a while.</summary>
public sealed class NightrippleAbility() : AActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    public TargetsSelector EnemiesInRange() => DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // All are chosen before anybody is hurt.
        var enemies = DSL.Get(EnemiesInRange().SelectUniqueUnits(entities));
        // Dark and lit are split before the first Execute, and summons are struck along with them
        // before they get their effect. With damage 8 and extra 3, a summon in the dark takes 11
        // and is then put out of play.
        var dark = Choose(DSL.EntitiesOnTilesWithEffect(enemies, EffectType.Darkness));
        var lit = Choose(DSL.EntitiesOnTilesWithoutEffect(enemies, EffectType.Darkness));
        var summons = Choose(DSL.UnitsWithTrait(enemies, UnitTrait.Summon));
        var damage = MinMaxDamage(abilityState);
        Execute(DSL.AttackWithAbilityDamage(DSL.Caster, lit, damage, AbilityType, DamageType.Magical), entities);
        Execute(
            DSL.AttackWithAbilityDamage(DSL.Caster, dark, DSL.Sum(damage, Variable(Var.extraDmg, abilityState)), AbilityType, DamageType.Magical), entities);
        Execute(DSL.AddEffect(EffectType.Incapacitated, AbilityStateReference, summons, 2), entities);

        // Selects at once and wraps the resulting list, so a later Execute works with these units
        // and does not search again.
        TargetsSelector Choose(TargetsSelector units) => DSL.Get([.. units.Select(entities)]);
    }
}

/// <summary>Freezes the target and all around it. Blue friends there like that.</summary>
public sealed class RainOfIceAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    public TargetsSelector TilesInRange() => DSL.SurroundingTiles(DSL.TargetTiles, includeCenter: false);
    public TargetsSelector IceTiles() => TilesInRange() + DSL.TargetTiles;
    /// <summary>
    /// With unique: false a unit is listed once for each of its tiles around the target, so one
    /// that covers two of them comes up twice.
    /// </summary>
    public TargetsSelector UnitsInRange() => DSL.Cache(DSL.Units(TilesInRange(), unique: false));
    public TargetsSelector BlueUnitsAroundTarget(ITargetsSelector unitsAroundTarget) => DSL.UnitsWithAffinity(unitsAroundTarget, UnitAffinity.Blue);
    public TargetsSelector UnitsToHeal(ITargetsSelector unitsAroundTarget) => DSL.Friends(DSL.Caster, BlueUnitsAroundTarget(unitsAroundTarget));
    /// <summary>
    /// Takes away only the blue friends. Other friends near the target are hurt like enemies.
    /// </summary>
    public TargetsSelector UnitsToDamage(ITargetsSelector unitsAroundTarget) => DSL.Null() + unitsAroundTarget - UnitsToHeal(unitsAroundTarget);

    public IAmountFormula Damage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public IAmountFormula AdjacentDamage(AbilityState abilityState) => MinMaxAdjacentDamageAverage(abilityState);

    /// <summary>
    /// Blue friends are healed by the same formula that hurts the others around the target,
    /// MinMaxAdjacentDamage. The target itself stands outside the ring and gets the main damage.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), AbilityType, DamageType.Magical)
        & DSL.AttackWithAbilityDamage(DSL.Caster, UnitsToDamage(UnitsInRange()), MinMaxAdjacentDamage(abilityState), AbilityType, DamageType.Magical)
        & DSL.Heal(DSL.Caster, UnitsToHeal(UnitsInRange()), MinMaxAdjacentDamage(abilityState))
        & DSL.AddEffect(EffectType.Ice, AbilityStateReference, IceTiles());
}

/// <summary>Fires the rockets that the caster has gathered at random enemies in range.</summary>
public sealed class RocketBarrageAbility() : AActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    public int GetRange() => Config.GetNumberConstant(Const.range);
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public TargetsSelector GetPotentialTargets() => DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, GetRange(), unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = MinMaxDamage(abilityState);
        // With a count of 0 the loop does not run and nothing is fired.
        var rockets = entities.Caster.GetAbilityStatModification(Const.nrOfProjectiles);
        DSL.AtomicGroup(GroupType.RocketBarrage, () =>
        {
            for (var i = 0; i < rockets; i++)
            {
                // The cache makes the fire, the strike and the group agree on one random enemy. A
                // new one is made for each rocket, and as each rocket is executed in the loop, the
                // next draws from the enemies that are then in range.
                var target = DSL.Cache(DSL.First(DSL.Randomize(GetPotentialTargets()), 1));
                var strike = DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.Tiles(target))
                    & DSL.AttackWithAbilityDamage(DSL.Caster, target, damage, AbilityType, DamageType.Physical);
                Execute(DSL.Group(strike, target, GroupType.Zinger), entities);
            }
        });
    }
}

/// <summary>Strikes all around and turns to stone: twice as tough, half as strong.</summary>
public sealed class RockFormAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    /// <summary>Once for each of their tiles that touches the caster, but for the target's first.</summary>
    public TargetsSelector AdjacentTargets()
    {
        var touching = DSL.AdjacentTiles(DSL.Caster);
        var others = DSL.Unique(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.Caster, unique: false)) - DSL.Target);
        // The main strike accounts for one touching tile of the target, so one is removed here. A
        // target that touches with two tiles is listed once, and one that touches with a single
        // tile not at all.
        var tilesOfTarget = touching & DSL.Tiles(DSL.Target);
        return DSL.Units((DSL.Tiles(others) & touching) + (tilesOfTarget - DSL.First(tilesOfTarget, 1)), unique: false);
    }

    public IAmountFormula MainDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public IAmountFormula AdjacentDamage(AbilityState abilityState) => MinMaxAdjacentDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Taken from the initial health, not the current one, so earlier wounds do not count: 50
        // becomes 100 of 100.
        var health = DSL.Double(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Initial));
        var stoneForm = DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Current), ChangeStatMode.Set, health)
            & DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Maximum), ChangeStatMode.Set, health)
            & DSL.ChangeStat(
                DSL.Caster, new(StatType.Attack, StatPart.Current), ChangeStatMode.Remove, DSL.Half(DSL.StatAmount(DSL.Caster, StatType.Attack)));
        // The stats change last, after both strikes have been made.
        Execute(
            DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), AbilityType, DamageType.Physical)
            + DSL.AttackWithAbilityDamage(DSL.Caster, AdjacentTargets(), MinMaxAdjacentDamage(abilityState), AbilityType, DamageType.Physical)
            + stoneForm,
            entities);
    }
}

/// <summary>Throws a web over the target and all around it.</summary>
public sealed class WebChuckAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    public IAmountFormula DamageAmount(AbilityState abilityState) => DmgDamage(abilityState);
    public TargetsSelector GetSpiderWebTilesSelector() => DSL.SurroundingTiles(DSL.Target, includeCenter: true);

    /// <summary>
    /// Only the target is hurt; units around it just get the web on their tiles.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Target, DamageAmount(abilityState), AbilityType, DamageType.Physical)
        & DSL.AddEffect(EffectType.SpiderWeb, AbilityStateReference, GetSpiderWebTilesSelector());
}

/// <summary>Sprays webs over the target and those behind it.</summary>
public sealed class WebSprayAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.DirectTargetAttack)
{
    public int GetDamage(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);
    public TargetsSelector GetTilesSelector() => DSL.Tiles(DSL.Target) + DSL.AllTilesBehind(DSL.Caster, DSL.Target);
    /// <summary>
    /// Enemies with several tiles in the line are listed, and so struck, once for each. Friends
    /// there are not struck, though their tiles get webs all the same.
    /// </summary>
    public TargetsSelector GetEnemiesSelector() => DSL.Enemies(DSL.Caster, DSL.Units(GetTilesSelector(), unique: false));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackWithAttackDamage(DSL.Caster, GetEnemiesSelector(), DSL.Direct(GetDamage(abilityState)), AbilityType)
        & DSL.AddEffect(EffectType.SpiderWeb, AbilityStateReference, GetTilesSelector());
}
