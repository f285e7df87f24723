/*
 * Values what passive abilities add to an attack or a move. A playbook first returns 0 where its
 * ability would not strike, then selects the units concerned, has Query predict the blows and
 * turns them into utility through Score. Where one of several units is struck, the values are
 * averaged or weighted by probability; where all are struck, they are summed.
 * StrikesBehindPlaybook and StrikesAroundPlaybook hold the shared flow for two kinds of ability
 * and leave details such as selector, source or number of tiles to their subclasses.
 */
using KalnCore;

namespace KalnBattle.AI;

// Passive abilities that strike as well when their owner does. What they would do counts like the damage of the attack itself.

/// <summary>For abilities that can predict their own blows.</summary>
public abstract class StrikingPassivePlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class, ITriggeredAbility
{
    protected AbilityConfiguration Config => Ability.Config;
    protected int Hits => Config.GetNumberConstant(Const.nrOfHits);

    /// <summary>What one blow of the caster is worth.</summary>
    protected Fix64 ScoreHit(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? ability, int damage, DamageProfileType? profile,
        Fix64? probability = null) =>
        Score(caster, casterPosition, target, Query.GetAttackPrediction(caster, target, casterPosition, ability, damage, damageProfileType: profile), probability);

    /// <summary>What several blows of the attacker in a row are worth.</summary>
    protected Fix64 ScoreHits(UtilityAttackCase attack, IEntity target, int damage, DamageProfileType? profile, int hits) => Score(
        attack.Caster, attack.CasterPosition, target,
        Query.GetMultiHitAttackPrediction(attack.Caster, target, attack.CasterPosition, attack.AbilityType, damage, profile, hits));

    /// <summary>
    /// ScoreHit and ScoreHits differ only in how they get the prediction; both end here. The
    /// probability goes into the event, so callers must not multiply the result by it again.
    /// </summary>
    protected Fix64 Score(IEntity caster, UnitPosition casterPosition, IEntity target, DamagePredictionResult prediction, Fix64? probability = null) =>
        CalculateUtilityFromDamageEvent(new ProbableDamageEvent(target, prediction, probability), caster, casterPosition);

    /// <summary>0 without units.</summary>
    protected static Fix64 Average(List<IEntity> units, Func<IEntity, Fix64> score) => units.Count == 0 ? Fix64.Zero : Sum(units, score) / units.Count;

    /// <summary>
    /// An empty list gives 0. Scores may be negative and then cancel out others, as with friends in
    /// ShrapnelPlaybook.
    /// </summary>
    protected static Fix64 Sum(List<IEntity> units, Func<IEntity, Fix64> score)
    {
        var sum = Fix64.Zero;
        foreach (var unit in units) sum += score(unit);
        return sum;
    }
}

/// <summary>Strikes harder when it comes upon an enemy.</summary>
public sealed class AvalancheOfMusclePlaybook() : StrikingPassivePlaybook<AvalancheOfMuscleAbility>(TriggeredAbilityType.AvalancheOfMuscle)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, tile, target) = (utilityCase.Caster, utilityCase.CasterTile, utilityCase.Target);
        // No bonus for a blow of this very ability, which would otherwise count itself again, for
        // a target that is no unit, or for a caster without a tile or one that stays where it is.
        if (utilityCase.AbilityType?.TriggeredAbility == TriggeredAbilityType || tile == null || !target.IsUnit()
            || tile.Equals(caster.GetMainTile(State))) return 0;
        // The caster must come from a tile that is not adjacent to the target to one that is. If
        // it already stands beside the target, moving to another tile beside it earns nothing.
        if (Query.AreEntitiesAdjacent(caster, target) || !Query.AreEntitiesAdjacent(tile, target)) return 0;
        // The weapon is looked up for the tile of the attack, because its damage profile is used
        // for the extra blow; without a weapon there is none.
        if (Query.GetAttackWeaponForDefaultNormalAttack(caster, [tile], target)?.Value is not { } weapon) return 0;
        return ScoreHit(
            caster, new UnitPosition(tile), target, utilityCase.AbilityType, Ability.GetExtraDamage(GetAbilityState(caster)), weapon.DamageProfileType);
    }
}

/// <summary>Strikes again, the target or one of those beside it.</summary>
public sealed class DeathToTheFalseSovereignPlaybook()
    : StrikingPassivePlaybook<DeathToTheFalseSovereignAbility>(TriggeredAbilityType.DeathToTheFalseSovereign)
{
    /// <summary>
    /// True while this instance is scoring. A nested call that comes back through the normal attack
    /// prediction or its utility sees it and returns 0, which ends the recursion.
    /// </summary>
    private bool _isScoring;

    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        // The blows of one ability make those of another worth more, and the other way round: that must end somewhere.
        if (_isScoring || utilityCase.AbilityType?.TriggeredAbility == TriggeredAbilityType) return 0;
        var (caster, tile, target) = (utilityCase.Caster, utilityCase.CasterTile, utilityCase.Target);
        var targets = Ability.GetValidTargets(DSL.Entity(target)).Select(new AbilityEntities(caster: caster, target: target, casterTile: tile));
        _isScoring = true;
        try
        {
            // One of the candidates is struck, so the mean is taken: two units worth 6 and 2 give
            // 4.
            return Average(targets, unit => Score(caster, utilityCase.CasterPosition, unit, Query.GetNormalAttackPrediction(caster, unit, tile)));
        }
        finally
        {
            // Must run even when a prediction throws; otherwise the flag would stay set and this
            // instance would return 0 from then on.
            _isScoring = false;
        }
    }
}

/// <summary>Strikes any enemy where it arrives, and a friend of that one.</summary>
public sealed class FuryOfTheAncientsPlaybook() : StrikingPassivePlaybook<FuryOfTheAncientsAbility>(TriggeredAbilityType.FuryOfTheAncients)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var (unit, position) = (utilityCase.Mover, utilityCase.MovementPosition);
        var enemies = Query.GetAdjacentEnemies(position, unit.GetCurrentOwnerEntityId());
        // Has to come before the division by the number of enemies below.
        if (enemies.Count == 0) return 0;
        int damage = Ability.GetDamage(GetAbilityState(unit)).CalculateAverage();
        // One enemy is struck, and each is taken as equally likely: with three of them, each
        // strike counts with a probability of 1/3, so the sum is the expected value of one arrival
        // and not of three strikes.
        var probability = Fix64.One / enemies.Count;
        return Sum(enemies, enemy =>
        {
            var utility = ScoreStrike(enemy);
            // The second target depends on the first, so its strike carries the same probability.
            // If the selector finds nobody, only the first strike counts.
            return Ability.GetSecondTargetSelector(DSL.Entity(enemy)).SelectUnit() is { } second ? utility + ScoreStrike(second) : utility;
        });

        Fix64 ScoreStrike(IEntity target) =>
            ScoreHit(unit, position, target, TriggeredAbilityType, damage, Ability.GetAttackDamageProfile(), probability);
    }
}

/// <summary>Fires as well at those who stand beside it.</summary>
public sealed class HeavyCoilPistolPlaybook() : StrikingPassivePlaybook<HeavyCoilPistolAbility>(TriggeredAbilityType.HeavyCoilPistol)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, target) = (utilityCase.Caster, utilityCase.Target);
        if (!IsRegularAttack(utilityCase) || !DSL.IsAdjacent(DSL.Entity(caster), DSL.Entity(target)).ShouldTrigger(default, EventTriggerType.Custom)) return 0;
        int damage = Config.GetVariableForLevel(Var.dmg, GetAbilityState(caster));
        // One blow at the target of the attack itself, put down to the ability that attacks and
        // not to the passive one.
        return ScoreHit(caster, utilityCase.CasterPosition, target, utilityCase.AbilityType, damage, Config.GetDamageProfile());
    }
}

/// <summary>Strikes the target again, or somebody else when it is dead.</summary>
public sealed class LightImUpPlaybook() : StrikingPassivePlaybook<LightImUpAbility>(TriggeredAbilityType.LightImUp)
{
    /// <summary>
    /// Splits the value by what becomes of the target: if the attack alone kills it, only the
    /// others count; if it surely survives, only the extra hits on it; in between, half of each.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!IsMeleeAttack(utilityCase) || !IsRegularAttack(utilityCase)) return 0;
        var (caster, position, target) = (utilityCase.Caster, utilityCase.CasterPosition, utilityCase.Target);
        int hits = Hits, damage = Ability.GetAverageDamage(GetAbilityState(caster)).Calculate();
        var profile = Config.GetDamageProfile();
        var attack = Query.GetNormalAttackPrediction(caster, target, position);
        // Asked before the extra hits are added, so this is about the normal attack alone.
        if (attack.WillBeKill) return ScoreOthers();

        var extra = Query.GetMultiHitAttackPrediction(caster, target, position, utilityCase.AbilityType, damage, profile, hits);
        var utility = Score(caster, position, target, extra);
        // Add changes the attack's prediction, so the next check asks whether attack and extra
        // hits together might kill. The extra hits were scored on their own before, without the
        // damage of the attack.
        attack.Add(extra);
        // Both outcomes weigh the same here: extra hits worth 8 on the target and an average of 4
        // on the others give 6.
        return attack.MightBeKill ? (utility + ScoreOthers()) / 2 : utility;

        // One of the other units takes the extra hits, hence the average; if there is nobody else,
        // it is 0.
        Fix64 ScoreOthers() => Average(
            Ability.GetPossibleSecondaryTargets().SelectUniqueUnits(
                new AbilityEntities(actor: caster, caster: caster, owner: caster, target: target, casterTile: utilityCase.CasterTile)),
            unit => ScoreHits(utilityCase, unit, damage, profile, hits));
    }
}

/// <summary>Strikes all enemies beside both it and its target.</summary>
public sealed class MassiveReapingTalonsPlaybook() : StrikingPassivePlaybook<MassiveReapingTalonsAbility>(TriggeredAbilityType.MassiveReapingTalons)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!IsRegularAttack(utilityCase)) return 0;
        var (caster, position) = (utilityCase.Caster, utilityCase.CasterPosition);
        // Carries the evaluated position, not the present one, because the units struck must stand
        // beside the caster after its move. Damage formula and selector share it.
        var context = new AbilityEntities(
            actor: caster, caster: caster, owner: caster, target: utilityCase.Target, casterTile: position.MainTile, casterTiles: position.Tiles);
        int damage = Ability.GetAverageDamage(GetAbilityState(caster)).Calculate(context);
        // All selected units are struck, each with the full number of hits, so the values are
        // added and not averaged.
        return Sum(
            Ability.GetTargets().SelectUniqueUnits(context), unit => ScoreHits(utilityCase, unit, damage, Ability.GetDamageProfile(), Hits));
    }
}

/// <summary>Its thoughts strike somebody beside the target.</summary>
public sealed class ThessikPlaybook() : StrikingPassivePlaybook<ThessikExtraAttackAbility>(TriggeredAbilityType.ThessikExtraAttack)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, position, target) = (utilityCase.Caster, utilityCase.CasterPosition, utilityCase.Target);
        // Only a ranged weapon with psychic damage sets the ability off. A missing weapon fails
        // the pattern as well and ends in 0.
        if (!IsRegularAttack(utilityCase)
            || Query.GetAttackWeaponForDefaultNormalAttack(caster, position.Tiles, target)?.Value is not { IsMelee: false, DamageProfileType: DamageProfileType.Psychic })
            return 0;
        int damage = Ability.GetAttackDamage().Calculate(new AbilityEntities(owner: caster));
        // The average stands for one unit picked among the possible targets. The blow is put down
        // to the passive ability, not to the attack that set it off.
        return Average(
            Ability.PossibleTargets().SelectUniqueUnits(new AbilityEntities(caster: caster, target: target)),
            unit => ScoreHit(caster, position, unit, TriggeredAbilityType, damage, DamageProfileType.Psychic));
    }
}

/// <summary>For shots that hit those behind the target as well, unless it stands beside the caster.</summary>
public abstract class StrikesBehindPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType)
    : StrikingPassivePlaybook<TAbility>(triggeredAbilityType) where TAbility : class, ITriggeredAbility
{
    /// <summary>
    /// Selects from a context that holds only the target and the caster's tile, so an
    /// implementation cannot count on a caster in it.
    /// </summary>
    protected abstract TargetsSelector UnitsBehindTarget { get; }

    /// <summary>To whom the damage is put down.</summary>
    protected abstract AbilityOrEffect? GetSource(UtilityAttackCase utilityCase);

    /// <summary>
    /// Sealed, so subclasses differ only in the selector and the source of the damage, and the
    /// checks below hold for all of them.
    /// </summary>
    public sealed override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, tile, target) = (utilityCase.Caster, utilityCase.CasterTile, utilityCase.Target);
        if (!IsRegularAttack(utilityCase) || Query.AreEntitiesAdjacent(tile, target)) return 0;
        var behind = UnitsBehindTarget.SelectAllUnits(new AbilityEntities(target: target, casterTile: tile));
        if (behind.Count == 0) return 0;
        // Takes the variable for the minimum damage at the caster's level, so the estimate is a
        // low one.
        int damage = Config.GetVariableForLevel(Var.minDmg, GetAbilityState(caster));
        // One blow per unit is scored and then multiplied: two hits on units worth 3 and 5 give 2
        // * 8 = 16. A negative number of hits counts as 0 and cannot turn a gain into a loss.
        return Math.Max(Hits, 0)
            * Sum(behind, unit => ScoreHit(caster, utilityCase.CasterPosition, unit, GetSource(utilityCase), damage, Config.GetDamageProfile()));
    }
}

/// <summary>
/// Puts the extra damage down to the ability that attacks, unlike PhantyxPlaybook, which names its
/// own.
/// </summary>
public sealed class IgnivanePlaybook() : StrikesBehindPlaybook<IgnivaneAbility>(TriggeredAbilityType.Ignivane)
{
    protected override TargetsSelector UnitsBehindTarget => Ability.GetUnitBehindTarget();
    protected override AbilityOrEffect? GetSource(UtilityAttackCase utilityCase) => utilityCase.AbilityType;
}

public sealed class PhantyxPlaybook() : StrikesBehindPlaybook<PhantyxAbility>(TriggeredAbilityType.Phantyx)
{
    /// <summary>
    /// Randomness is switched off, so that chance does not decide which units are scored.
    /// </summary>
    protected override TargetsSelector UnitsBehindTarget => PhantyxAbility.GetUnitBehindTarget(DSL, useRandomness: false);
    protected override AbilityOrEffect? GetSource(UtilityAttackCase utilityCase) => TriggeredAbilityType;
}

/// <summary>
/// Splinters hit all beside the target, friends too. There are none in close combat; otherwise the caster would fear for itself there, and not
/// strike back.
/// </summary>
public sealed class ShrapnelPlaybook() : StrikingPassivePlaybook<ShrapnelAbility>(TriggeredAbilityType.Shrapnel)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, target) = (utilityCase.Caster, utilityCase.Target);
        // A melee weapon and a missing one both fail the pattern and give 0.
        if (!IsRegularAttack(utilityCase)
            || Query.GetAttackWeaponForDefaultNormalAttack(caster, utilityCase.CasterPosition.Tiles, target)?.Value is not { IsMelee: false }) return 0;
        int damage = Config.GetVariableForLevel(Var.minDmg, GetAbilityState(caster));
        // Units of both sides are summed, since the splinters do not choose. Two hits with an
        // enemy worth 5 and a friend worth 3 beside the target give 2 * (5 - 3) = 4.
        return Math.Max(Hits, 0) * Sum(DSL.AdjacentUnits(DSL.Entity(target), unique: true).SelectUniqueUnits(), unit =>
        {
            // Whoever is hit counts as if it were the target.
            var prediction = Query.GetAttackPrediction(
                caster, unit, utilityCase.CasterTile, utilityCase.AbilityType, damage, damageProfileType: DamageProfileType.Blast);
            // The damage is predicted for the unit hit but valued as if dealt to the target. That
            // value does not know the side of the unit, so the sign for friends is set in the next
            // line.
            var utility = Score(caster, utilityCase.CasterPosition, target, prediction);
            return unit.IsFriend(caster, State) ? -utility : utility;
        });
    }
}

/// <summary>For what also strikes those around the target, on whichever side they are: friends are feared for, all but the caster.</summary>
public abstract class StrikesAroundPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, AbilityVariableType damage)
    : StrikingPassivePlaybook<TAbility>(triggeredAbilityType) where TAbility : class, ITriggeredAbility
{
    /// <summary>
    /// Turns a number of struck tiles into the chance that one particular tile beside the target is
    /// among them.
    /// </summary>
    private const int Neighbours = 6;

    /// <summary>How many of the tiles around the target are struck.</summary>
    protected virtual Fix64 StruckTiles => Neighbours;

    /// <summary>What may be left on each tile.</summary>
    protected virtual ProbableEffectEvent? GetGround(IEntity tile) => null;

    /// <summary>
    /// Only friends beside the target are scored, with the blow and with what is left on their
    /// tile. Enemies there add nothing here; FireOfAbsolutionPlaybook adds its own bonus for them.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, position, target) = (utilityCase.Caster, utilityCase.CasterPosition, utilityCase.Target);
        // Blows of passive abilities are not followed by others.
        if (!SpareFriendsUtility.IsWanted(UtilitiesDatabase) || utilityCase.AbilityType?.TriggeredAbility != null) return 0;
        var total = Fix64.Zero;
        foreach (var friend in Query.GetAdjacentFriends(target, caster))
        {
            // The caster often stands beside its target, and it is not to be held back by fear for
            // itself.
            if (friend.Equals(caster) || friend.Equals(target)) continue;
            // With three struck tiles the chance is 3/6 = 0.5. The default of six makes the blow
            // certain, and higher numbers are capped at 1.
            total += ScoreHit(
                caster, position, friend, TriggeredAbilityType, Config.GetVariableForLevel(damage, GetAbilityState(caster)), Config.GetDamageProfile(),
                Fix64.Min(StruckTiles / Neighbours, Fix64.One));
            // GetGround returns null by default, which skips this part. The effect is valued as an
            // attack case of its own, so its probability is multiplied in here, while that of the
            // blow went into the event.
            if (GetGround(friend.GetMainTile(State)!) is { } ground)
                total += ground.Probability * UtilitiesDatabase.GetUtility(UtilityType.AddedTileEffects, UtilityConfigCollectionType.Default)
                    .EvaluateAttack(UtilityAttackCase.ForEffect(caster, position, ground.Target, ground.EffectType));
        }
        return total;
    }
}

/// <summary>Only shots do it.</summary>
public sealed class FireOfAbsolutionPlaybook()
    : StrikesAroundPlaybook<FireOfAbsolutionAbility>(TriggeredAbilityType.FireOfAbsolution, Var.dmg)
{
    /// <summary>
    /// Each tile gets its own chance of fire, which the base class uses apart from that of the
    /// blow.
    /// </summary>
    protected override ProbableEffectEvent? GetGround(IEntity tile) => new(tile, EffectType.Fire, Config.GetNumberConstant(Const.chance).Pct());

    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        // Repeats a check of the base method, because the two adjacency bonuses below do not pass
        // through it.
        if (utilityCase.AbilityType?.TriggeredAbility != null) return 0;
        var player = utilityCase.Caster.GetCurrentOwnerEntityId();
        // The configured bonuses for neighbours count in melee too. Only the scoring of struck
        // friends is left out there.
        return Query.GetAdjacentFriends(utilityCase.Target, player).Count * utilityConfig.Get("FIREOFABSOLUTION_AdjacentFriend")
            + Query.GetAdjacentEnemies(utilityCase.Target, player).Count * utilityConfig.Get("FIREOFABSOLUTION_AdjacentEnemy")
            + (IsMeleeAttack(utilityCase) ? 0 : base.CalculateAttackUtility(utilityCase, utilityConfig));
    }
}

public sealed class GrenadierPlaybook() : StrikesAroundPlaybook<GrenadierAbility>(TriggeredAbilityType.Grenadier, Var.minDmg)
{
    /// <summary>
    /// The mean of the fewest and the most projectiles: 2 and 4 give 3, so a friend beside the
    /// target is struck with a chance of 3/6. The conversion precedes the division, so 2 and 3 give
    /// 2.5 and not 2.
    /// </summary>
    protected override Fix64 StruckTiles =>
        (Fix64)(Config.GetNumberConstant(Const.nrOfProjectilesMin) + Config.GetNumberConstant(Const.nrOfProjectilesMax)) / 2;
}

public sealed class RockLobPlaybook() : StrikesAroundPlaybook<RockLobAbility>(TriggeredAbilityType.RockLob, Var.dmg)
{
    /// <summary>
    /// One tile out of six, so the blow at each friend beside the target counts with a probability
    /// of 1/6.
    /// </summary>
    protected override Fix64 StruckTiles => 1;
}

/// <summary>Attacks a second time when it has not moved.</summary>
public sealed class RapidFirePlaybook() : StrikingPassivePlaybook<RapidFireAbility>(TriggeredAbilityType.RapidFire)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, position, target) = (utilityCase.Caster, utilityCase.CasterPosition, utilityCase.Target);
        // Comparing with true also rejects a missing tile, for which the comparison yields null.
        // The flag rules out a caster that has moved before, even if the attack is made from the
        // tile where it stands now.
        if (utilityCase.CasterTile?.Equals(caster.GetMainTile(State)) != true || !IsRegularAttack(utilityCase) || caster.HasFlag(UnitFlag.Moved)) return 0;
        var targets = Query.GetValidTargets(caster, position, caster.GetNormalAttackType()).AllTargets;
        // A target that the first attack surely kills cannot be attacked again, so only the others
        // remain.
        if (utilityCase.DamagePrediction is { WillBeKill: true }) targets.Remove(target);
        if (targets.Count == 0) return 0;
        var prediction = Query.GetNormalAttackPrediction(caster, target, position);
        // Also the floor of the result: if no second attack is worth more than 0, the ability adds
        // nothing.
        var best = Fix64.Zero;
        foreach (var next in targets)
        {
            // If the first attack might kill the target, a second one on it counts half. A target
            // worth 10 then counts 5, and another worth 6 is the better choice.
            var probability = next.Equals(target) && utilityCase.DamagePrediction is { MightBeKill: true } ? Fix64.Half : Fix64.One;
            best = Fix64.Max(best, Score(caster, position, next, prediction, probability));
        }
        return best;
    }
}

/// <summary>Those whose playbooks are not named after their ability.</summary>
public sealed class DamagePassivePlaybookRows : IPlaybookRows
{
    /// <summary>
    /// The key has to be the type that ThessikPlaybook passes to its base class. The factory
    /// creates the playbook only when it is called.
    /// </summary>
    public void AddTo(PlaybookRegistrations registrations) => registrations.Add(TriggeredAbilityType.ThessikExtraAttack, static () => new ThessikPlaybook());
}
