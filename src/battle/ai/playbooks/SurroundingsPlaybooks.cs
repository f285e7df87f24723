/*
 * Rates abilities whose worth depends on what stands or lies around a candidate position. Each
 * playbook's EvaluateInternal gets the caster and one position it might act from, asks the
 * ability's own selectors what they reach there, and turns the answer into a utility for
 * GenerateBucket or ScoreTargets. Those selectors read an AbilityEntities context; giving it the
 * candidate's main tile makes them answer as if the caster already stood there. An empty bucket
 * means that the position offers no action, and a minimum utility serves the same end for weak
 * results. Two playbooks also act outside EvaluateInternal: one narrows the movement tiles,
 * another rolls in ShouldEvaluate.
 */
using KalnCore;

namespace KalnBattle.AI;

// Abilities of the earlier roster that depend on what is around the caster.

/// <summary>Calls dragonlings when there are none, from tiles with many enemies and few friends.</summary>
public abstract class ADragonCryPlaybook(ActiveAbilityType activeAbilityType) : Playbook<DragonCryAbility>(activeAbilityType)
{
    /// <summary>
    /// One unit of surplus outweighs any distance below 100 steps, so distance mostly decides
    /// between positions with equal surplus. The flat 50 lets a position with no surplus pass the
    /// minimum of 0 while it is at most 50 away.
    /// </summary>
    private const int UtilityPerUnit = 100, CryUtility = 50;

    /// <summary>
    /// With one enemy more than friends on the tiles and 3 steps to go, the utility is 1 * 100 - 3
    /// + 50 = 147. With one friend more than enemies it is at most -50, which is under the minimum
    /// of 0.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The context has no caster tile because the question concerns the whole board, so one
        // living dragonling rules out all positions alike.
        if (Ability.FriendlyDragonlingsOnBoard().SelectUniqueUnits(new AbilityEntities(caster: caster)).Count > 0) return new();
        // A position without tiles becomes an empty selection, which gives a surplus of 0 instead
        // of failing on null.
        var (unit, tiles) = (DSL.Entity(caster), DSL.Entities(casterPosition.Tiles ?? []));
        int surplus = DSL.Enemies(unit, tiles).SelectUniqueUnits().Count - DSL.Friends(unit, tiles).SelectUniqueUnits().Count;
        // Measured from where the caster stands now, so that of two equally good places the nearer
        // one wins.
        int distance = Query.GetDistance(caster.GetMainTile(State), casterPosition.MainTile);
        return GenerateBucket(casterPosition, caster, surplus * UtilityPerUnit - distance + CryUtility, minUtility: 0);
    }
}

public sealed class DragonCryBlackPlaybook() : ADragonCryPlaybook(ActiveAbilityType.DragonCryBlack);

public sealed class DragonCryBluePlaybook() : ADragonCryPlaybook(ActiveAbilityType.DragonCryBlue);

public sealed class DragonCryGreenPlaybook() : ADragonCryPlaybook(ActiveAbilityType.DragonCryGreen);

public sealed class DragonCryRedPlaybook() : ADragonCryPlaybook(ActiveAbilityType.DragonCryRed);

/// <summary>Only where it reaches every enemy. Summons do not count.</summary>
public sealed class BlizzardPlaybook() : Playbook<BlizzardAbility>(ActiveAbilityType.Blizzard)
{
    /// <summary>
    /// The count of enemies reached is the utility and the count of all living enemies is the
    /// minimum, so the two must be equal for the position to pass. With 4 enemies, reaching 3 gives
    /// 3 against a minimum of 4 and is dropped.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return GenerateBucket(casterPosition, caster, Count(Ability.EnemiesInRange()), minUtility: Count(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits())));

        // Both counts must go through this one filter. If summons were left out of only one of
        // them, the comparison between reached and all would no longer hold.
        int Count(TargetsSelector enemies) =>
            enemies.SelectUniqueUnits(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile)).Count(enemy => !enemy.HasTrait(UnitTrait.Summon));
    }
}

/// <summary>Where it reaches half of the enemies or more.</summary>
public abstract class AReachesMostPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>
    /// Subclasses supply only the selector. It is resolved against the context built in
    /// EvaluateInternal, so it must depend on the caster and caster tile given there and not on a
    /// target.
    /// </summary>
    protected abstract TargetsSelector EnemiesInRange { get; }

    /// <summary>
    /// Sealed so that the rule of half stays the same for all subclasses, which differ only in what
    /// they reach.
    /// </summary>
    protected sealed override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The same context serves both counts; only the first of them depends on the caster tile.
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        int reached = EnemiesInRange.SelectUniqueUnits(context).Count;
        int all = DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()).SelectUniqueUnits(context).Count;
        // Requiring reached to be at least all - reached is the same as reaching half, without a
        // division. Of 5 enemies, 3 reached gives 3 against 2 and passes, while 2 reached gives 2
        // against 3 and fails. Of 4, exactly 2 is enough.
        return GenerateBucket(casterPosition, caster, reached, minUtility: all - reached);
    }
}

public sealed class FloodOfCrabsPlaybook() : AReachesMostPlaybook<FloodOfCrabsAbility>(ActiveAbilityType.FloodOfCrabs)
{
    protected override TargetsSelector EnemiesInRange => Ability.EnemiesInRange();
}

public sealed class NightripplePlaybook() : AReachesMostPlaybook<NightrippleAbility>(ActiveAbilityType.Nightripple)
{
    protected override TargetsSelector EnemiesInRange => Ability.EnemiesInRange();
}

/// <summary>Makes a shield of the fires and the armour around it.</summary>
public sealed class FlameShieldPlaybook() : Playbook<FlameShieldAbility>(ActiveAbilityType.FlameShield)
{
    /// <summary>
    /// Fire tiles and armoured enemies count alike towards this number: two fires and one armoured
    /// enemy are enough, and so are three fires alone.
    /// </summary>
    private const int MinSources = 3;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        // Kept as a list because it is needed twice, for the number of sources and for the armour
        // that each enemy can give.
        var armoured = Ability.EnemiesInRadiusWithArmor().SelectUniqueUnits(context);
        // This test looks at how many sources there are, not at how strong they are, so two
        // heavily armoured enemies without fire are still refused.
        if (Ability.FireTilesAmountInRadius().Calculate(context) + armoured.Count < MinSources) return new();
        // The utility is the expected shield itself: first the part from fire, then the part from
        // each armoured enemy.
        int shield = Ability.ShieldHpFromFire(abilityState).Calculate(context);
        // An enemy gives no more armour than it has and no more than the ability may steal. If 3
        // may be stolen, an enemy with 5 armour adds 3 times HpForArmor and one with 1 armour adds
        // it once.
        foreach (var enemy in armoured)
            shield += Ability.HpForArmor() * Math.Min(Ability.ArmorToSteal(abilityState), enemy.GetStat(StatType.Armor, StatPart.Current));
        return GenerateBucket(casterPosition, caster, shield);
    }
}

/// <summary>The more targets, the better.</summary>
public sealed class RurevaVoDazazerPlaybook() : Playbook<RurevaVoDazazerAbility>(ActiveAbilityType.RurevaVoDazazer)
{
    /// <summary>
    /// The action is aimed at the position's main tile, not at the caster. Fewer than 3 eligible
    /// targets fall below the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(
        casterPosition, casterPosition.MainTile, GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count, minUtility: 3);
}

/// <summary>Hatches where there is much room beside enemies, or, badly hurt, any. Among enemies, who can shoot does not go and look for them, but waits for whoever comes.</summary>
public sealed class HatchTadpolesPlaybook() : Playbook<HatchTadpolesAbility>(ActiveAbilityType.HatchTadpoles)
{
    /// <summary>
    /// Replaces the caller's list through the ref parameter, and only for a unit with a ranged
    /// weapon whose owner is an AI player. For others, or if the owner is not found, the list stays
    /// untouched.
    /// </summary>
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles)
    {
        if (!unit.HasRangedWeapon() || State.Get(unit.GetCurrentOwnerEntityId())?.GetPlayerComponent()?.Type != PlayerType.AI) return;
        var start = unit.GetMainTile(State);
        // The current tile is kept even with enemies beside it, so that standing still and
        // shooting remains possible; the other positions must have no adjacent enemy.
        var apart = allMovementTiles.FindAll(position => position.MainTile == start || Query.GetAdjacentEnemies(position, unit).Count == 0);
        // If no position qualifies, the full list stays, because an empty one would leave the unit
        // nowhere to go.
        if (apart.Count > 0) allMovementTiles = apart;
    }

    /// <summary>
    /// The utility is the number of free tiles next to enemies in reach from this position. Above
    /// 50 percent health it takes at least 5 of them; at 50 or below a single one is enough.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(
        casterPosition, caster, AmountOfTadpolesSpawned(caster, casterPosition.MainTile),
        minUtility: caster.GetStat(StatType.Health, StatPart.CurrentPct) <= 50 ? 1 : 5);

    private int AmountOfTadpolesSpawned(IEntity caster, IEntity? casterTile) =>
        Ability.AdjacentFreeTilesOfEnemies().Count(new AbilityEntities(caster: caster, casterTile: casterTile));
}

/// <summary>The brothers are the healthier the longer it waits. Wounds do not let it wait.</summary>
public sealed class HolyBrothersPlaybook() : Playbook<HolyBrothersAbility>(ActiveAbilityType.HolyBrothers)
{
    /// <summary>
    /// The casts to Fix64 come before the division; 45 / 100 in whole numbers would be 0 and switch
    /// the minimum off.
    /// </summary>
    private static readonly Fix64 _minAvgHealthPercentage = (Fix64)45 / 100, _summonUtilityMultiplicator = Fix64.Half;

    /// <summary>
    /// Half of the utility comes from the summons and half from the caster's own wounds. Two
    /// brothers at full health beside an unhurt caster give (1 * 2 * 0.5 + 0) / 2 = 0.5 and pass
    /// 0.45. At 80 percent health they give 0.4 and must wait, unless the caster misses 20 percent
    /// itself, which brings it back to 0.5.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var (remaining, total) = Ability.GetRemainingAndTotalHpForSummons(abilityState);
        var context = new AbilityEntities(caster: caster);
        // One of the two amounts must be Fix64 before dividing, or the share would be cut to a
        // whole number.
        var health = (Fix64)remaining.Calculate(context) / total.Calculate(context);
        // Brothers without a tile to stand on do not count, so a cramped position lowers the
        // utility even if the ability could summon more.
        int summons = Math.Min(Ability.MaxAmountOfSummons(), Query.GetAdjacentTiles(casterPosition.MainTile, onlyEmptyOrSteppable: true).Count);
        var missing = Fix64.One - caster.GetComponent<HealthComponent>().RemainingPercentage();
        var utility = (health * summons * _summonUtilityMultiplicator + missing) / 2;
        // The same utility goes to each target, since it depends on the position and the caster
        // alone; the choice of target is left open.
        return ScoreTargets(caster, casterPosition, _ => utility, _minAvgHealthPercentage);
    }
}

/// <summary>Weakens light enemies and strengthens dark friends, once enough of them hear it. Badly hurt, it is less choosy.</summary>
public sealed class HornOfDespairPlaybook() : Playbook<HornOfDespairAbility>(ActiveAbilityType.HornOfDespair)
{
    /// <summary>
    /// A position must first reach a large enough share of the units that matter, and only then is
    /// it rated by how many it reaches.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        var inRange = Ability.TilesInRange();
        int friends = Ability.FriendlyDarkUnits(inRange).Count(context), enemies = Ability.EnemyLightUnits(inRange).Count(context);
        // Friends count only if they are in range, enemies on the whole board. Friends out of
        // range therefore do not lower the share, while enemies out of range do.
        int all = friends + Ability.EnemyLightUnits(DSL.AllTiles()).Count(context);
        // Guards the division below: no dark friend in range and no light enemy anywhere.
        if (all == 0) return new();
        // Multiplied by 100 before the whole-number division, which would otherwise give 0 for any
        // share short of the full one.
        int share = (friends + enemies) * 100 / all;
        // With 2 friends and 1 of 3 enemies in range, the share is 3 * 100 / 5 = 60. That is
        // refused above 50 percent health, where more than 65 is needed, and accepted at 50 or
        // below, where more than 30 is enough.
        if (share <= (caster.GetStat(StatType.Health, StatPart.CurrentPct) > 50 ? 65 : 30)) return new();
        // An enemy is worth a hundredth less than a friend, which settles ties: 2 friends and 1
        // enemy give 2.99, 1 friend and 2 enemies give 2.98.
        return GenerateBucket(casterPosition, caster, friends + (Fix64)enemies * 99 / 100);
    }
}

/// <summary>Needs three summons, or two that are badly hurt.</summary>
public sealed class KillCommandPlaybook() : Playbook<KillCommandAbility>(ActiveAbilityType.KillCommand)
{
    /// <summary>
    /// Each summon brings 1 plus the share of health it misses. Three unhurt ones give 3 and pass;
    /// two need to miss half a health bar between them to reach 2.5.
    /// </summary>
    private static readonly Fix64 _minUtility = (Fix64)25 / 10;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The position matters only here, through the targets in reach. The utility below is the
        // same for all positions, as it counts summons on the whole board.
        if (GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count == 0) return new();
        var utility = Fix64.Zero;
        foreach (var summon in Ability.FriendlySummonsOnBoard().SelectUniqueUnits(new AbilityEntities(caster: caster)))
            utility += 1 + summon.GetComponent<HealthComponent>().MissingPercentage();
        return GenerateBucket(casterPosition, caster, utility, _minUtility);
    }
}

/// <summary>The more wounded it is, the likelier.</summary>
public sealed class MurderOfCrowsPlaybook() : Playbook<MurderOfCrowsAbility>(ActiveAbilityType.MurderOfCrows)
{
    /// <summary>
    /// The chance in percent is the health that is missing: at 30 percent health it is 70, at full
    /// health 0.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => Random.NextBool(100 - unit.GetStat(StatType.Health, StatPart.CurrentPct));

    /// <summary>
    /// A constant, because the roll in ShouldEvaluate has already decided whether to use it;
    /// positions are not told apart here.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(casterPosition, caster, 1);
}

/// <summary>Summons count twice.</summary>
public sealed class NaturesStrikePlaybook() : Playbook<NaturesStrikeAbility>(ActiveAbilityType.NaturesStrike)
{
    /// <summary>
    /// The two selectors are counted separately and added up, and a summon is found by both. Two
    /// summons give 2 + 2 = 4 and just reach the minimum, as do four ordinary enemies.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        return GenerateBucket(
            casterPosition, caster, Ability.GetEnemySummonsSelector().Count(context) + Ability.GetEnemiesSelector().Count(context), minUtility: 4);
    }
}

/// <summary>Rallies the friends beside it, summons above all.</summary>
public sealed class RoyalFanfarePlaybook() : Playbook<RoyalFanfareAbility>(ActiveAbilityType.RoyalFanfare)
{
    /// <summary>
    /// An ordinary friend and a summon together give exactly 2.5. Two ordinary friends give 2 and
    /// are too few, while two summons give 3.
    /// </summary>
    private static readonly Fix64 _minUtility = (Fix64)25 / 10, _unitUtility = 1, _summonUtility = (Fix64)3 / 2;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The caster has to be an eligible target of its own ability at this position, since the
        // action generated below is aimed at it.
        if (!GetEligibleTargetsEntities(caster, casterPosition.MainTile).Contains(caster)) return new();
        var utility = Fix64.Zero;
        // The caster is passed as owner here, not as caster, so a selector used in this place has
        // to read the owner.
        foreach (var friend in Ability.FriendlyTargets().SelectUniqueUnits(new AbilityEntities(owner: caster, casterTile: casterPosition.MainTile)))
            utility += friend.HasTrait(UnitTrait.Summon) ? _summonUtility : _unitUtility;
        return GenerateBucket(casterPosition, caster, utility, _minUtility);
    }
}

/// <summary>Draws enemies onto itself as long as it can bear them, above all those with an ability left.</summary>
public sealed class TauntPlaybook() : Playbook<TauntAbility>(ActiveAbilityType.Taunt)
{
    /// <summary>
    /// The first value bounds the quotient of remaining health and enemies, not the utility: it is
    /// subtracted from 1 to give a minimum of 0.6. The second makes an enemy that can still use its
    /// ability count as 1.2.
    /// </summary>
    private static readonly Fix64 _maxUtility = (Fix64)4 / 10, _unusedAbilityFactor = (Fix64)12 / 10;

    /// <summary>
    /// The health left is divided among the enemies beside the position. At full health, 3 enemies
    /// with used abilities give 1 - 1 / 3, about 0.67, and pass; 2 give 0.5 and fail. At half
    /// health 2 are enough, with 1 - 0.5 / 2 = 0.75.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        if (GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count == 0) return new();
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        var enemies = Ability.AdjacentEnemiesWithUsedAbility().Count(context)
            + Ability.AdjacentEnemiesWithUnusedAbility().Count(context) * _unusedAbilityFactor;
        // Without enemies the quotient is as large as can be.
        var utility = Fix64.One - caster.GetComponent<HealthComponent>().RemainingPercentage() / enemies;
        return GenerateBucket(casterPosition, caster, utility, Fix64.One - _maxUtility);
    }
}

/// <summary>Weighs the caster's own place more than that of the elemental.</summary>
public sealed class SummonIceElementalPlaybook() : Playbook<SummonIceElementalAbility>(ActiveAbilityType.SummonIceElemental)
{
    /// <summary>
    /// With weights of 10 and 1, the spawning tile mainly decides between actions from the same
    /// position, while the caster's own tile decides between positions.
    /// </summary>
    private const int ProbabilityOfSummoning = 70, UnitMovementUtilityWeight = 10, UnitSpawningUtilityWeight = 1;

    /// <summary>
    /// If no enemy can be hurt by a normal attack it is evaluated without a roll; otherwise the
    /// roll leaves some turns to the normal attack.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyCouldBeDamagedWithNormalAttack(unit) || Random.Next(100) <= ProbabilityOfSummoning;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var bucket = new Bucket<UnitAction>();
        var tiles = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        if (casterPosition.MainTile is not { } here) return bucket;
        // The caster will occupy this tile itself, so the elemental cannot be placed there.
        tiles.Remove(here);
        if (tiles.Count == 0) return bucket;
        // Computed once, as it depends on the position only and is shared by all spawning tiles.
        var stay = GetTileUtility(UtilityType.Tile, here);
        foreach (var tile in tiles)
        {
            // Starts at zero because the two weighted utilities are added one after the other
            // below.
            var action = GenerateAction(casterPosition, tile, Fix64.Zero);
            action.AddUtility(stay, UnitMovementUtilityWeight);
            action.AddUtility(GetTileUtility(UtilityType.Spawn, tile), UnitSpawningUtilityWeight);
            bucket.AddAction(action);
        }
        return bucket;

        // Passes the tile both as the place and as the target, so that one function can rate the
        // caster's tile and the elemental's, each by its own utility type.
        Fix64 GetTileUtility(UtilityType type, IEntity tile) => UtilitiesDatabase.GetUtility(type, UtilityConfigCollectionType.SummonIceElemental)
            .EvaluateAttack(UtilityAttackCase.Base(caster, tile, tile, ActiveAbilityType));
    }
}
