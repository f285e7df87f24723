/*
 * Scores abilities whose decision fits into a few short overrides. Playbooks of active abilities
 * rate targets through ScoreTargets or GenerateBucket, where minUtility sets the bar and a null
 * score rules a target out, or they return damage predictions to be compared. Playbooks of
 * triggered abilities add utility to a movement tile or an attack, often a count times a weight
 * from UtilityConfig. Classes without a body bind an ability type to a shared base, so their
 * behaviour changes there. The IPlaybookRows classes register playbooks whose names differ from
 * their ability type.
 */
using KalnCore;

namespace KalnBattle.AI;

// Playbooks of a few lines, in alphabetical order. Longer ones have a file of their own.

/// <summary>Base of playbooks that choose the target with the highest attack.</summary>
public abstract class AStrongestAttackerPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>
    /// Sealed, so subclasses share this ranking and can vary just whether the ability is
    /// considered. No minimum is passed.
    /// </summary>
    protected sealed override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static context => context.Target.GetStat(StatType.Attack, StatPart.Current));
}

/// <summary>Chooses the target tile with the most adjacent enemies.</summary>
public sealed class AberrantHypermorphPlaybook() : Playbook<AberrantHypermorphAbility>(ActiveAbilityType.AberrantHypermorph)
{
    /// <summary>
    /// The position is rebuilt from the main tile alone, so further tiles of a large caster play no
    /// part. A tile without adjacent enemies scores 0 and is dropped.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, new UnitPosition(casterPosition.MainTile), context => Query.GetAdjacentEnemies(context.Target, caster).Count, minUtility: 1);
}

/// <summary>
/// Scored like a normal attack by the shared base.
/// </summary>
public sealed class AirshipStrike_AttackPlaybook() : NormalAttackPlaybook<AirshipStrike_AttackAbility>(ActiveAbilityType.AirshipStrike_Attack);

public sealed class ArchContaminatorPlaybook() : TriggeredAbilityPlaybook<ArchContaminatorAbility>(TriggeredAbilityType.ArchContaminator)
{
    /// <summary>
    /// Measures from the whole position and not from one tile, which matters for movers that cover
    /// several. Three adjacent enemies add three times the weight.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentEnemies(utilityCase.MovementPosition, utilityCase.Mover).Count * utilityConfig.Get("ARCHCONTAMINATOR_AdjacentEnemy");
}

public sealed class ArmouredMight_MovePlaybook() : Playbook<ArmouredMight_MoveAbility>(ActiveAbilityType.ArmouredMight_Move)
{
    /// <summary>
    /// Every eligible target scores exactly the minimum, so the playbook accepts each one and
    /// prefers none.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1, fromWholePosition: true);
}

public sealed class BashorEadPlaybook() : TriggeredAbilityPlaybook<BashorEadAbility>(TriggeredAbilityType.BashorEad)
{
    private const int MinDistance = 2;

    /// <summary>
    /// Distance is counted from the tile where the mover stands now. Staying or moving one tile
    /// gives 0, and two tiles or more give 1 with no extra for going further.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetDistance(utilityCase.Mover.GetMainTile(State), utilityCase.MovementTile) >= MinDistance ? 1 : 0;
}

public sealed class BladeOfOstrevanPlaybook() : ComparablePlaybook<BladeOfOstrevanAbility>(ActiveAbilityType.BladeOfOstrevan)
{
    /// <summary>
    /// The target is put into the list explicitly, followed by its adjacent units, and each of them
    /// takes the same hits.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => GenerateMultiHitAttackPredictionsOnEach(
        caster, casterPosition, [target, .. Ability.GetAdjacentTargets().SelectUniqueUnits(new AbilityEntities(caster: caster, target: target))],
        Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(), Ability.GetDamageProfile());
}

public sealed class BlisteringAssault_NormalAttackPlaybook()
    : ABrem_NormalAttackPlaybook<BlisteringAssault_NormalAttackAbility>(ActiveAbilityType.BlisteringAssault_NormalAttack);

/// <summary>
/// Friends of any kind count, because no predicate is passed.
/// </summary>
public sealed class BodjitForceFieldPlaybook()
    : LikesFriendsPlaybook<BodjitForceFieldAbility>(TriggeredAbilityType.BodjitForceField, "BODJITFORCEFIELD_AdjacentFriend");

/// <summary>
/// The four breath playbooks differ in nothing but their ability, so a change in
/// ABossBreathPlaybook affects them all.
/// </summary>
public sealed class BossBreathDarknessPlaybook() : ABossBreathPlaybook<BossBreathDarknessAbility>(ActiveAbilityType.BossBreathDarkness);
public sealed class BossBreathFirePlaybook() : ABossBreathPlaybook<BossBreathFireAbility>(ActiveAbilityType.BossBreathFire);
public sealed class BossBreathIcePlaybook() : ABossBreathPlaybook<BossBreathIceAbility>(ActiveAbilityType.BossBreathIce);
public sealed class BossBreathSpiderPlaybook() : ABossBreathPlaybook<BossBreathSpiderAbility>(ActiveAbilityType.BossBreathSpider);
/// <summary>
/// Overrides nothing, so it adds no preference beyond that of the base class.
/// </summary>
public sealed class BouncePlaybook() : TriggeredAbilityPlaybook<BounceAbility>(TriggeredAbilityType.Bounce);

public sealed class Brem_CamouflagePlaybook() : TriggeredAbilityPlaybook<Brem_CamouflageAbility>(TriggeredAbilityType.Brem_Camouflage)
{
    /// <summary>
    /// Grass is recognised by the fire-spreading ability on the tile entity, not by a tile effect.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.MovementTile.HasTriggeredAbility(TriggeredAbilityType.DryBushFireSpread) ? utilityConfig.Get("CAMOUFLAGE_Grass") : 0;
}

public sealed class Brem_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.Brem_NormalAttack);

/// <summary>
/// The owner looks for tiles with Darkness, and the key names the weight of that preference.
/// </summary>
public sealed class BurnedByLightPlaybook()
    : LikesTileEffectPlaybook<BurnedByLightExtraDmgAbility>(TriggeredAbilityType.BurnedByLightAbility, EffectType.Darkness, "BURNEDBYLIGHT_LikeDarkness");

/// <summary>
/// Same scheme as BurnedByLightPlaybook, with LightCover as the wanted effect.
/// </summary>
public sealed class CamoCloakPlaybook()
    : LikesTileEffectPlaybook<CamoCloakAbility>(TriggeredAbilityType.CamoCloak, EffectType.LightCover, "CAMOCLOAK_LightCover");

/// <summary>Chooses the target with the longest chain of friends, because the lightning jumps from one to the next.</summary>
public sealed class ChainLightningPlaybook() : Playbook<ChainLightningAbility>(ActiveAbilityType.ChainLightning)
{
    /// <summary>
    /// A target without a friend to jump to stays below the minimum of 2 and is not chosen.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Query.GetChainedUnits(context.Target, onlyFriends: true).Count, minUtility: 2);
}

/// <summary>
/// The base counts enemies beside the tile; the key selects their weight.
/// </summary>
public sealed class CloseCombatWeaknessPlaybook()
    : EnemiesBesideTilePlaybook<CloseCombatWeakness_AddEffectAbility>(TriggeredAbilityType.CloseCombatWeakness, "CLOSECOMBATWEAKNESS_PerAdjacentEnemy");

/// <summary>
/// The passive prefers Contaminated tiles, as RadZoneCorpsPlaybook does, but under a weight of its
/// own.
/// </summary>
public sealed class CloudOfFliesPlaybook() : LikesTileEffectPlaybook<CloudOfFlies_DamageReductionAbility>(
    TriggeredAbilityType.CloudOfFlies, EffectType.Contaminated, "CloudOfFlies_LikesContamination");

public sealed class CombatRestorativesPlaybook() : HealAroundPlaybook<CombatRestorativesAbility>(ActiveAbilityType.CombatRestoratives)
{
    /// <summary>
    /// Supplies just the selector of the healed units; the scoring is left to HealAroundPlaybook.
    /// </summary>
    protected override ITargetsSelector HealTargets => Ability.HealTargets();
}

public sealed class ControlEdictPlaybook() : TriggeredAbilityPlaybook<ControlEdictAbility>(TriggeredAbilityType.ControlEdict);

/// <summary>Doubles the utility of repairing the owner.</summary>
public sealed class CrackwispFieldPlaybook() : TriggeredAbilityPlaybook<CrackwispField_OnRepairAbility>(TriggeredAbilityType.CrackwispField)
{
    /// <summary>
    /// Returns the default repair utility once more, so added to the ordinary score it counts
    /// twice: 12 becomes 24. The passed utilityConfig is not used, because the amount comes from
    /// the default collection.
    /// </summary>
    public override Fix64 CalculateRepairUtilityForTarget(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        UtilitiesDatabase.GetUtility(UtilityType.RepairedAmount, UtilityConfigCollectionType.Default).EvaluateRepair(utilityCase);
}

public sealed class CursedArrowPlaybook() : Playbook<CursedArrowAbility>(ActiveAbilityType.CursedArrow)
{
    /// <summary>
    /// DSL.Target resolves to the candidate through the context, so each candidate is rated by its
    /// own neighbours. One with no adjacent enemy is dropped.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.AdjacentEnemiesOfUnit(DSL.Target).Count(context), minUtility: 1);
}

/// <summary>Registers a playbook that is not named after its passive ability.</summary>
public sealed class DamagePassivePlaybookRows : IPlaybookRows
{
    /// <summary>
    /// Maps ThessikExtraAttack to ThessikPlaybook explicitly, since the two names do not match. The
    /// factory creates a new playbook on each call.
    /// </summary>
    public void AddTo(PlaybookRegistrations registrations) => registrations.Add(TriggeredAbilityType.ThessikExtraAttack, static () => new ThessikPlaybook());
}

/// <summary>Uses the ability on a line of at least two enemies.</summary>
public sealed class DarkTalonStrikePlaybook() : Playbook<DarkTalonStrikeAbility>(ActiveAbilityType.DarkTalonStrike)
{
    /// <summary>
    /// One is subtracted so that the minimum of 1 means two enemies: a line of four scores 3, and a
    /// single enemy scores 0 and is dropped.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.FindLongestChainOfEnemies(caster, context.Target).Count - 1, minUtility: 1);
}

public sealed class DecoysAndMisdirectionPlaybook()
    : TriggeredAbilityPlaybook<DecoysAndMisdirection_DamageEnemiesAbility>(TriggeredAbilityType.DecoysAndMisdirection);

/// <summary>
/// The predicate limits the bonus to friends with a ranged weapon; other adjacent friends are not
/// counted.
/// </summary>
public sealed class DefenderOfTheCommonWealPlaybook() : LikesFriendsPlaybook<DefenderOfTheCommonWealAbility>(
    TriggeredAbilityType.DefenderOfTheCommonWeal, "DefenderOfTheCommonWeal_AdjacentFriend", friend => friend.HasRangedWeapon());

public sealed class DevourAttackPlaybook() : NormalAttackPlaybook<DevourAttackAbility>(ActiveAbilityType.DevourAttack);

public sealed class DiveBombingPlaybook() : ComparablePlaybook<DiveBombingAbility>(ActiveAbilityType.DiveBombing, UseWhen.Worthwhile)
{
    /// <summary>
    /// The damage range is reduced to its average before the prediction, so the events start from
    /// one fixed amount.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.GetDamage(abilityState).CalculateAverage()));
}

/// <summary>
/// The four cries share all their logic in ADragonCryPlaybook and differ in the ability type.
/// </summary>
public sealed class DragonCryBlackPlaybook() : ADragonCryPlaybook(ActiveAbilityType.DragonCryBlack);
public sealed class DragonCryBluePlaybook() : ADragonCryPlaybook(ActiveAbilityType.DragonCryBlue);
public sealed class DragonCryGreenPlaybook() : ADragonCryPlaybook(ActiveAbilityType.DragonCryGreen);
public sealed class DragonCryRedPlaybook() : ADragonCryPlaybook(ActiveAbilityType.DragonCryRed);
public sealed class DrawFirePlaybook() : LikesFriendsPlaybook<DrawFireAbility>(TriggeredAbilityType.DrawFire, "DRAWFIRE_AdjacentFriend");

public sealed class DuelPlaybook() : AStrongestAttackerPlaybook<DuelAbility>(ActiveAbilityType.Duel)
{
    /// <summary>
    /// A possible kill with the normal attack is enough to rule out the duel; it need not be
    /// certain.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyMightBeKilledWithNormalAttack(unit);
}

/// <summary>
/// The passive makes the owner averse to remaining where it is, with the strength set by the key.
/// </summary>
public sealed class EggLayerPlaybook() : DislikesStayingPlaybook<EggLayerAbility>(TriggeredAbilityType.EggLayer, "EGGLAYER_DislikeStaying");

/// <summary>Prefers targets with an adjacent enemy. More than one adds nothing.</summary>
public sealed class ElectroShockPlaybook() : TriggeredAbilityPlaybook<ElectroShockAbility>(TriggeredAbilityType.ElectroShock)
{
    /// <summary>
    /// Tests for any adjacent enemy instead of multiplying, so one and four neighbours give the
    /// same bonus.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentEnemies(utilityCase.Target, utilityCase.Caster).Count > 0 ? utilityConfig.Get("ElectroShock_TargetHasAdjacentEnemy") : 0;
}

public sealed class ElectroShock_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.ElectroShock_NormalAttack);

/// <summary>Chooses the target with the most health among those that a friend can attack.</summary>
public sealed class EnemyOfTheCrownPlaybook() : Playbook<EnemyOfTheCrownAbility>(ActiveAbilityType.EnemyOfTheCrown)
{
    /// <summary>
    /// A target that no able friend can attack gets null and is ruled out, however much health it
    /// has. For the others, current health is the score.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => Ability.AbleFriends().Count(context) > 0 ? context.Target.GetStat(StatType.Health, StatPart.Current) : (Fix64?)null);
}

public sealed class ExplosivePresentsPlaybook() : ComparablePlaybook<ExplosivePresentsAbility>(ActiveAbilityType.ExplosivePresents)
{
    /// <summary>
    /// The ability's own selector decides who is hit, so the target serves as its starting point.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, Ability.GetTargets(), Ability.GetDamage(abilityState));
}

/// <summary>Makes the caster disappear when its normal attack has no target.</summary>
public sealed class FearOfTheUnseenPlaybook() : Playbook<FearOfTheUnseenAbility>(ActiveAbilityType.FearOfTheUnseen)
{
    /// <summary>
    /// The caster is the sole candidate, so the value 10 does not rank targets; it merely has to
    /// reach the minimum of 1. An empty bucket keeps the caster visible while it has someone to
    /// attack.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        EnemyCouldBeDamagedWithNormalAttack(caster) ? new() : GenerateBucket(casterPosition, caster, 10, minUtility: 1);
}

/// <summary>
/// Counts just those adjacent friends that belong to the Umbrathi faction.
/// </summary>
public sealed class FearedInterrogatorPlaybook() : LikesFriendsPlaybook<FearedInterrogatorAbility>(
    TriggeredAbilityType.FearedInterrogator, "FearedInterrogator_AdjacentUBFriend", friend => friend.HasFaction(UnitFaction.Umbrathi));

public sealed class FeederTendrils_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.FeederTendrils_NormalAttack);

public sealed class FirstAmongTraitorsPlaybook() : TriggeredAbilityPlaybook<FirstAmongTraitorsAbility>(TriggeredAbilityType.FirstAmongTraitors)
{
    /// <summary>
    /// The centre tile is included, where the mover itself may be found, so it is taken out again
    /// before counting. Other friends count if they have the Chaos trait, within a distance of 1.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetSurroundingUnits(utilityCase.MovementTile, 1, friendsOf: utilityCase.Mover, includeCenter: true)
            .Count(friend => !friend.Equals(utilityCase.Mover) && friend.HasTrait(UnitTrait.Chaos))
        * utilityConfig.Get("FIRSTAMONGTRAITORS_SurroundingChaosFriend");
}

public sealed class FlailSwingPlaybook() : ComparablePlaybook<FlailSwingAbility>(ActiveAbilityType.FlailSwing, UseWhen.Worthwhile)
{
    /// <summary>
    /// Without a selector the prediction covers the target alone, with the ability's hit count and
    /// profile.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
}

public sealed class FloatingDeath_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.FloatingDeath_NormalAttack);

public sealed class FloodOfCrabsPlaybook() : AReachesMostPlaybook<FloodOfCrabsAbility>(ActiveAbilityType.FloodOfCrabs)
{
    /// <summary>
    /// Tells the shared base which enemies the ability would reach; NightripplePlaybook does the
    /// same for its own ability.
    /// </summary>
    protected override TargetsSelector EnemiesInRange => Ability.EnemiesInRange();
}

public sealed class GalvanicFieldPlaybook() : TriggeredAbilityPlaybook<GalvanicFieldAbility>(TriggeredAbilityType.GalvanicField);
/// <summary>
/// Shares the pull logic with RopeHookPlaybook.
/// </summary>
public sealed class GetOverHerePlaybook() : APullPlaybook<GetOverHereAbility>(ActiveAbilityType.GetOverHere);

public sealed class GlimbrassCagePlaybook() : AStrongestAttackerPlaybook<GlimbrassCageAbility>(ActiveAbilityType.GlimbrassCage)
{
    /// <summary>
    /// A random roll, so the answer can differ between two calls for the same unit. Among the
    /// targets, the base still picks the strongest attacker.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => Random.NextBool(75);
}

public sealed class GrapnelLauncherPlaybook() : Playbook<GrapnelLauncherAbility>(ActiveAbilityType.GrapnelLauncher)
{
    /// <summary>
    /// Any eligible target will do: each scores 1, which is also the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}

/// <summary>
/// Var.minDmg names the damage variable that the base reads; RockLobPlaybook passes Var.dmg
/// instead.
/// </summary>
public sealed class GrenadierPlaybook() : StrikesAroundPlaybook<GrenadierAbility>(TriggeredAbilityType.Grenadier, Var.minDmg)
{
    /// <summary>
    /// The expected number of projectiles, halfway between the limits: 2 and 5 give 3.5. The cast
    /// comes before the division, so the half is kept.
    /// </summary>
    protected override Fix64 StruckTiles =>
        (Fix64)(Config.GetNumberConstant(Const.nrOfProjectilesMin) + Config.GetNumberConstant(Const.nrOfProjectilesMax)) / 2;
}

public sealed class GuardianOrganismPlaybook()
    : LikesFriendsPlaybook<GuardianOrganismAbility>(TriggeredAbilityType.GuardianOrganism, "GuardianOrganism_AdjacentFriend");

public sealed class HatefulAssaultPlaybook() : AdjacentUnitPreferenceTriggeredAbilityPlaybook<HatefulAssaultAbility>(TriggeredAbilityType.HatefulAssault)
{
    /// <summary>
    /// The weapon of each enemy selects the key, so a tile next to one ranged and one other enemy
    /// draws on both weights.
    /// </summary>
    protected override int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig) =>
        utilityConfig.Get(enemy.HasRangedWeapon() ? "HATEFULASSAULT_AdjacentEnemyRanged" : "HATEFULASSAULT_AdjacentEnemyDefault");
}

/// <summary>Registers a playbook that is not named after its heal ability.</summary>
public sealed class HealPlaybookRows : IPlaybookRows
{
    /// <summary>
    /// Heal_TwistedScience and TwistedScience_HealPlaybook have their name parts in a different
    /// order, so the pair is registered by hand.
    /// </summary>
    public void AddTo(PlaybookRegistrations registrations) =>
        registrations.Add(ActiveAbilityType.Heal_TwistedScience, () => new TwistedScience_HealPlaybook());
}

public sealed class HelveriBannerPlaybook() : TriggeredAbilityPlaybook<HelveriBannerAbility>(TriggeredAbilityType.HelveriBanner)
{
    /// <summary>
    /// The radius comes from the range constant of the ability, so a change to the configuration
    /// also changes which tiles the owner prefers. Each friend within it adds the weight.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetSurroundingUnits(
            utilityCase.MovementTile, Ability.Config.GetNumberConstant(Const.range), friendsOf: utilityCase.Mover, includeCenter: true).Count
        * utilityConfig.Get("HelveriBanner_NearbyFriend");
}

public sealed class IgnivanePlaybook() : StrikesBehindPlaybook<IgnivaneAbility>(TriggeredAbilityType.Ignivane)
{
    /// <summary>
    /// The base strikes the unit behind the target; this selector says which one that is.
    /// </summary>
    protected override TargetsSelector UnitsBehindTarget => Ability.GetUnitBehindTarget();
    /// <summary>
    /// The source is the ability used for the attack, whereas PhantyxPlaybook names the passive
    /// itself.
    /// </summary>
    protected override AbilityOrEffect? GetSource(UtilityAttackCase utilityCase) => utilityCase.AbilityType;
}

/// <summary>
/// Shares its scoring with RejuvenationPlaybook through ARestoresAbilityPlaybook.
/// </summary>
public sealed class InspiredToGreatnessPlaybook() : ARestoresAbilityPlaybook<InspiredToGreatnessAbility>(ActiveAbilityType.InspiredToGreatness);

public sealed class InspiringPresencePlaybook() : TriggeredAbilityPlaybook<InspiringPresenceAbility>(TriggeredAbilityType.InspiringPresence)
{
    /// <summary>
    /// The bonus grows with each adjacent friend, without a cap: three friends give three times the
    /// weight.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count * utilityConfig.Get("INSPIRINGPRESENCE_AdjacentFriend");
}

/// <summary>Uses the ability when it hits at least two units on its way.</summary>
public sealed class Kaln_StoopingFalconPlaybook() : Playbook<Kaln_StoopingFalconAbility>(ActiveAbilityType.Kaln_StoopingFalcon)
{
    /// <summary>
    /// One is subtracted so that two units on the way score 1 and just pass, while a single unit
    /// scores 0.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetTargetUnitsSelector().Count(context) - 1, minUtility: 1);
}

/// <summary>Chooses the target with the longest chain of friends, because the caster leaps from one to the next.</summary>
public sealed class KissOfDeathPlaybook() : Playbook<KissOfDeathAbility>(ActiveAbilityType.KissOfDeath)
{
    /// <summary>
    /// A score below 2 is dropped, so the caster does not spend the ability on a target with nobody
    /// to leap to.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Query.GetChainedUnits(context.Target, onlyFriends: true).Count, minUtility: 2);
}

public sealed class LegacyOfCombatPlaybook()
    : EnemiesBesideTilePlaybook<LegacyOfCombatAbility>(TriggeredAbilityType.LegacyOfCombat, "LegacyOfCombat_LikesAdjacentEnemies");

public sealed class LethalMiasmaPlaybook() : LikesEnemiesPlaybook<LethalMiasmaAbility>(TriggeredAbilityType.LethalMiasma, "LETHALMIASMA_AdjacentEnemy");
/// <summary>
/// Uses the same base as EggLayerPlaybook, with its own weight for staying.
/// </summary>
public sealed class LifeBlossomPlaybook() : DislikesStayingPlaybook<LifeblossomAbility>(TriggeredAbilityType.Lifeblossom, "LIFEBLOSSOM_DislikeStaying");

public sealed class LifewardsPlaybook() : TriggeredAbilityPlaybook<LifewardsAbility>(TriggeredAbilityType.Lifewards)
{
    /// <summary>
    /// A flat bonus for standing next to the parent unit. An owner without a parent gets 0 on every
    /// tile.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Mover.GetParentUnit(State) is { } parent && Query.AreEntitiesAdjacent(utilityCase.MovementTile, parent)
            ? utilityConfig.Get("LIFEWARDS_AdjacentToAmarielle")
            : 0;
}

/// <summary>Base of playbooks for owners that prefer tiles next to enemies.</summary>
/// <inheritdoc cref="LikesFriendsPlaybook{TAbility}"/>
public abstract class LikesEnemiesPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight)
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    /// <summary>
    /// The enemy itself is ignored, so each one is worth the same weight. Subclasses can still
    /// limit how many are counted.
    /// </summary>
    protected override int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig) => utilityConfig.Get(weight);
}

/// <summary>Prefers tiles next to an enemy. More than one adds nothing.</summary>
public sealed class LivingLightningPlaybook()
    : LikesEnemiesPlaybook<LivingLightningAbility>(TriggeredAbilityType.LivingLightning, "LIVINGLIGHTNING_AdjacentEnemy")
{
    /// <summary>
    /// Limits the count to one, so a tile among several enemies is worth no more than a tile beside
    /// one.
    /// </summary>
    protected override int GetMaxAdjacentEnemiesToCount() => 1;
}

public sealed class MartialApotheosisPlaybook()
    : LikesEnemiesPlaybook<MartialApotheosisAbility>(TriggeredAbilityType.MartialApotheosis, "MARTIALAPOTHEOSIS_AdjacentEnemy");

/// <summary>
/// Passes no predicate, so any adjacent friend earns the bonus.
/// </summary>
public sealed class MedicusVerimontPlaybook()
    : LikesFriendsPlaybook<MedicusVerimontAbility>(TriggeredAbilityType.MedicusVerimont, "MEDICUSVERIMONT_AdjacentFriend");

public sealed class MedivarkPlaybook() : LikesFriendsPlaybook<MedivarkAbility>(TriggeredAbilityType.Medivark, "MEDIVARK_AdjacentFriend");

/// <summary>Chooses the friend with the most targets for its normal attack, which must be at least two.</summary>
public sealed class MightOfHeroesPlaybook() : Playbook<MightOfHeroesAbility>(ActiveAbilityType.MightOfHeroes)
{
    /// <summary>
    /// Here the candidate is a friend, and its targets are counted from where it stands now, not
    /// from the caster's position. With fewer than two targets it is dropped.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => GetEligibleTargetsForNormalAttack(context.Target, context.Target.GetUnitPosition(State)).Count, minUtility: 2);
}

/// <summary>Takes control of the target with the most health.</summary>
public sealed class MindControlPlaybook() : Playbook<MindControlAbility>(ActiveAbilityType.MindControl)
{
    /// <summary>
    /// Uses current and not maximum health, so a large but badly wounded unit can rank below a
    /// smaller one.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, static context => context.Target.GetStat(StatType.Health, StatPart.Current), minUtility: 1, fromWholePosition: true);
}

public sealed class NeuroparasitePlaybook() : TriggeredAbilityPlaybook<NeuroparasiteAbility>(TriggeredAbilityType.Neuroparasite)
{
    /// <summary>
    /// The effect counts even while it is inactive. The bonus is a fixed 1 and does not come from
    /// the configuration.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Target.HasEffect(State, EffectType.Neuroparasite, onlyActive: false) ? 1 : 0;
}

public sealed class NightripplePlaybook() : AReachesMostPlaybook<NightrippleAbility>(ActiveAbilityType.Nightripple)
{
    /// <summary>
    /// Supplies the enemies in range; the base class does the rating.
    /// </summary>
    protected override TargetsSelector EnemiesInRange => Ability.EnemiesInRange();
}

/// <summary>
/// Shares its logic with ThunderousAssaultPlaybook.
/// </summary>
public sealed class NobleChargePlaybook() : APushingChargePlaybook<NobleChargeAbility>(ActiveAbilityType.NobleCharge);

/// <summary>Registers a playbook that is not named after its ability.</summary>
public sealed class OlderTargetPlaybookRows : IPlaybookRows
{
    /// <summary>
    /// The ability is spelled Toadstool and the class ToadStoolPlaybook, so the row ties them
    /// together explicitly.
    /// </summary>
    public void AddTo(PlaybookRegistrations registrations) => registrations.Add(ActiveAbilityType.Toadstool, static () => new ToadStoolPlaybook());
}

/// <summary>
/// The attack gets the shared Brem scoring; the passive of the same name has a separate playbook
/// below.
/// </summary>
public sealed class OptimizedGait_NormalAttackAbilityPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.OptimizedGait_NormalAttack);
public sealed class OptimizedGaitPlaybook() : TriggeredAbilityPlaybook<OptimizedGaitAbility>(TriggeredAbilityType.OptimizedGait);

/// <summary>
/// Belongs to a unit and not to an ability, so no ability type is passed to the base.
/// </summary>
public sealed class OstrevanSpecificBehaviourPlaybook : AUnitSpecificBehaviourPlaybook
{
    /// <summary>
    /// Any other tile is worth 1 more than staying, which nudges the unit to move without favouring
    /// a direction.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) => utilityCase.StaysOnTile(State) ? 0 : 1;
}

public sealed class ParthianArrowAttackPlaybook() : ComparablePlaybook<ParthianArrowAttackAbility>(ActiveAbilityType.ParthianArrowAttack)
{
    /// <summary>
    /// The selector consists of the target alone, and the damage keeps its range instead of being
    /// averaged.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Entity(target), Ability.AttackAmount(abilityState));
}

public sealed class PhantyxPlaybook() : StrikesBehindPlaybook<PhantyxAbility>(TriggeredAbilityType.Phantyx)
{
    /// <summary>
    /// Randomness is turned off so that evaluating the same attack again gives the same unit.
    /// </summary>
    protected override TargetsSelector UnitsBehindTarget => PhantyxAbility.GetUnitBehindTarget(DSL, useRandomness: false);
    /// <summary>
    /// Names the passive as the source of the extra strike, not the attack that set it off.
    /// </summary>
    protected override AbilityOrEffect? GetSource(UtilityAttackCase utilityCase) => TriggeredAbilityType;
}

public sealed class Phantyx_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.Phantyx_NormalAttack);
/// <summary>
/// UseWhen.Worthwhile is handed on to the shared plague wind base.
/// </summary>
public sealed class PlagueWindPlaybook() : APlagueWindPlaybook<PlagueWindAbility>(ActiveAbilityType.PlagueWind, UseWhen.Worthwhile);

public sealed class ProvokingSnapPlaybook() : AStrongestAttackerPlaybook<ProvokingSnapAbility>(ActiveAbilityType.ProvokingSnap)
{
    /// <summary>
    /// The kill check comes first, so no random roll is made when the normal attack might already
    /// kill. Both conditions must hold.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyMightBeKilledWithNormalAttack(unit) && Random.NextBool(75);
}

public sealed class PsychicFortressPlaybook()
    : LikesFriendsPlaybook<PsychicFortressAbility>(TriggeredAbilityType.PsychicFortress, "PSYCHICFORTRESS_AdjacentFriend");

/// <summary>
/// The squad's passive adds nothing of its own; its attack is bound separately in the next class.
/// </summary>
public sealed class RK36SniperDroneSquadPlaybook() : TriggeredAbilityPlaybook<RK36SniperDroneSquadAbility>(TriggeredAbilityType.RK36SniperDroneSquad);
public sealed class RK36SniperDroneSquadAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.RK36SniperDroneSquadAttack);

public sealed class RadSaturationPlaybook() : TriggeredAbilityPlaybook<RadSaturationAbility>(TriggeredAbilityType.RadSaturation)
{
    /// <summary>
    /// Friends count if they have the PraxillaImperatives ability, which is what identifies them
    /// here. Two such friends give twice the weight.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => friend.HasActiveAbility(ActiveAbilityType.PraxillaImperatives))
        * utilityConfig.Get("RadSaturation_AdjacentMarshals");
}

/// <summary>
/// Bound to the end-of-turn part of RadZoneCorps; the wish for Contaminated tiles comes from the
/// shared base.
/// </summary>
public sealed class RadZoneCorpsPlaybook() : LikesTileEffectPlaybook<RadZoneCorps_EndTurnAbility>(
    TriggeredAbilityType.RadZoneCorps, EffectType.Contaminated, "RADZONECORPS_LikesContamination");

public sealed class RejuvenationPlaybook() : ARestoresAbilityPlaybook<RejuvenationAbility>(ActiveAbilityType.Rejuvenation);

public sealed class RelentlessMarchPlaybook() : TriggeredAbilityPlaybook<RelentlessMarchAbility>(TriggeredAbilityType.RelentlessMarch)
{
    /// <summary>
    /// The mover may still stand next to the tile under evaluation and would then count as its own
    /// friend, so it is removed first.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => !friend.Equals(utilityCase.Mover))
        * utilityConfig.Get("RELENTLESSMARCH_AdjacentFriend");
}

/// <summary>Marks only targets that the normal attack would not kill.</summary>
public sealed class RevealPlaybook() : Playbook<RevealAbility>(ActiveAbilityType.Reveal)
{
    /// <summary>
    /// A sure kill by the normal attack returns null and rules the target out; a merely possible
    /// kill does not. The remaining targets all score 1.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => WillNormalAttackKill(caster, context.Target, casterPosition) ? (Fix64?)null : 1, minUtility: 1);
}

public sealed class RevitalizingMalignancyPlaybook() : HealAroundPlaybook<RevitalizingMalignancyAbility>(ActiveAbilityType.RevitalizingMalignancy)
{
    /// <summary>
    /// Supplies the units to heal, as in CombatRestorativesPlaybook.
    /// </summary>
    protected override ITargetsSelector HealTargets => Ability.GetAllHealTargets();
}

public sealed class RitesOfBattlePlaybook()
    : LikesFriendsPlaybook<RitesOfBattleAbility>(TriggeredAbilityType.RitesOfBattle, "RITESOFBATTLE_AdjacentFriend");

public sealed class RockLobPlaybook() : StrikesAroundPlaybook<RockLobAbility>(TriggeredAbilityType.RockLob, Var.dmg)
{
    /// <summary>
    /// One tile is struck, so no average over projectiles is needed as in GrenadierPlaybook.
    /// </summary>
    protected override Fix64 StruckTiles => 1;
}

public sealed class RopeHookPlaybook() : APullPlaybook<RopeHookAbility>(ActiveAbilityType.RopeHook);

/// <summary>Prefers tiles next to enemies, and always moves as far as possible.</summary>
public sealed class RunsAroundPlaybook() : EnemiesBesideTilePlaybook<EmptyTriggeredAbility>(TriggeredAbilityType.RunsAround, "RUNSAROUND_AdjacentEnemy")
{
    /// <summary>
    /// Removes the shorter moves before any tile is rated, so the bonus for adjacent enemies
    /// decides just among the farthest ones.
    /// </summary>
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles) =>
        FilterMovementTilesForMaxMovement(unit, ref allMovementTiles);
}

/// <inheritdoc cref="RunsAroundPlaybook"/>
public sealed class RunsAwayPlaybook() : EnemiesBesideTilePlaybook<EmptyTriggeredAbility>(TriggeredAbilityType.RunsAway, "RUNSAWAY_AdjacentEnemy")
{
    /// <summary>
    /// Applies the same filter as RunsAroundPlaybook; the ability and the weight key differ.
    /// </summary>
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles) =>
        FilterMovementTilesForMaxMovement(unit, ref allMovementTiles);
}

/// <summary>Prefers positions with many targets, which must be at least three.</summary>
public sealed class RurevaVoDazazerPlaybook() : Playbook<RurevaVoDazazerAbility>(ActiveAbilityType.RurevaVoDazazer)
{
    /// <summary>
    /// The action is aimed at the caster's own tile, and the number of eligible targets from there
    /// is its utility. Two targets score 2 and miss the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(
        casterPosition, casterPosition.MainTile, GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count, minUtility: 3);
}

public sealed class ScarabHivePlaybook() : Playbook<ScarabHiveAbility>(ActiveAbilityType.ScarabHive)
{
    /// <summary>
    /// Tiles count if they are empty or can be stepped on. Having exactly NUM_SUMMONS of them is
    /// enough, one fewer gives null, and extra tiles earn nothing.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => Query.GetAdjacentTiles(context.Target, onlyEmptyOrSteppable: true).Count >= ScarabHiveAbility.NUM_SUMMONS ? 1 : (Fix64?)null);
}

public sealed class ShadeAttack_AttackPlaybook() : NormalAttackPlaybook<ShadeAttack_AttackAbility>(ActiveAbilityType.ShadeAttack_Attack);
/// <summary>
/// Shares its logic with StoopingFalconPlaybook, through ADivePlaybook.
/// </summary>
public sealed class SlashingDivePlaybook() : ADivePlaybook<SlashingDiveAbility>(ActiveAbilityType.SlashingDive);

/// <summary>Prefers tiles next to a friendly decoy. More than one adds nothing.</summary>
public sealed class SpiritualLeaderPlaybook()
    : LikesFriendsPlaybook<SpiritualLeaderAbility>(TriggeredAbilityType.SpiritualLeader, "SPIRITUALLDEADER_AdjacentDecoy")
{
    /// <summary>
    /// Limits the bonus to one friend.
    /// </summary>
    protected override int GetMaxAdjacentFriendsToCount() => 1;
    /// <summary>
    /// Friends without the Decoy trait are taken out, so they cannot earn the bonus.
    /// </summary>
    protected override List<IEntity> FilterAdjacentFriends(List<IEntity> adjacentFriends) => adjacentFriends.FindAll(friend => friend.HasTrait(UnitTrait.Decoy));
}

public sealed class StarPowerPlaybook() : TriggeredAbilityPlaybook<StarPowerAbility>(TriggeredAbilityType.StarPower);
/// <summary>
/// Bound to Brem_StoopingFalcon; the Kaln variant has a playbook with its own scoring.
/// </summary>
public sealed class StoopingFalconPlaybook() : ADivePlaybook<StoopingFalconAbility>(ActiveAbilityType.Brem_StoopingFalcon);

/// <summary>Chooses the target with the longest chain of friends, because the caster leaps from one to the next.</summary>
public sealed class StormOfWrathPlaybook() : Playbook<StormOfWrathAbility>(ActiveAbilityType.StormOfWrath)
{
    /// <summary>
    /// Rated as in KissOfDeathPlaybook, so a target with no friend to leap to misses the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Query.GetChainedUnits(context.Target, onlyFriends: true).Count, minUtility: 2);
}

/// <summary>
/// The predicate restricts the bonus to friends with the Chaos trait, unlike MedivarkPlaybook,
/// which accepts any friend.
/// </summary>
public sealed class TaintedMedivarkPlaybook() : LikesFriendsPlaybook<TaintedMedivarkAbility>(
    TriggeredAbilityType.TaintedMedivark, "TAINTEDMEDIVARK_AdjacentChaosFriend", friend => friend.HasTrait(UnitTrait.Chaos));

public sealed class TakeThisPlaybook() : TriggeredAbilityPlaybook<TakeThisAbility>(TriggeredAbilityType.TakeThis)
{
    /// <summary>
    /// Gives the weight once if there is any adjacent friend; a second friend changes nothing.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count > 0 ? utilityConfig.Get("TAKETHIS_AdjacentFriend") : 0;
}

public sealed class TemplarInitiateNormalAttackPlaybook()
    : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.TemplarInitiateNormalAttack);

public sealed class TestDamageMachinePlaybook() : Playbook<TestDamageMachineAbility>(ActiveAbilityType.TestDamageMachine)
{
    /// <summary>
    /// A constant score that equals the minimum, so all eligible targets are equally good.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}

/// <summary>
/// Passes 6 as minTiles, half of what the sweeping variant passes.
/// </summary>
public sealed class TheWailingDoomStrikesPlaybook()
    : ATheWailingDoomPlaybook<TheWailingDoomStrikesAbility>(ActiveAbilityType.TheWailingDoomStrikes, minTiles: 6)
{
    /// <summary>
    /// The area tiles are what sets this variant apart from the cone of the sweeping one.
    /// </summary>
    protected override TargetsSelector GetTilesInArea() => Ability.GetAreaTiles();
}

public sealed class TheWailingDoomSweepsPlaybook()
    : ATheWailingDoomPlaybook<TheWailingDoomSweepsAbility>(ActiveAbilityType.TheWailingDoomSweeps, minTiles: 12)
{
    /// <summary>
    /// The tiles of the cone take the place of the area, while the rest of the scoring stays in the
    /// base.
    /// </summary>
    protected override TargetsSelector GetTilesInArea() => Ability.GetConeTiles();
}

public sealed class ThunderousAssaultPlaybook() : APushingChargePlaybook<ThunderousAssaultAbility>(ActiveAbilityType.ThunderousAssault);
/// <summary>
/// Shares the line charge logic with UnstoppableMomentumReworkedPlaybook.
/// </summary>
public sealed class TournamentChargePlaybook() : ALineChargePlaybook<TournamentChargeAbility>(ActiveAbilityType.TournamentCharge);
public sealed class TovrenHalsk_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.TovrenHalsk_NormalAttack);
/// <summary>
/// Both versions of Unbridled Carnage share one base, so a change there affects each.
/// </summary>
public sealed class UnbridledCarnagePlaybook() : AUnbridledCarnagePlaybook<UnbridledCarnageAbility>(TriggeredAbilityType.UnbridledCarnage);

public sealed class UnbridledCarnageReworkedPlaybook()
    : AUnbridledCarnagePlaybook<UnbridledCarnageReworkedAbility>(TriggeredAbilityType.UnbridledCarnageReworked);

public sealed class UnstoppableMomentumReworkedPlaybook()
    : ALineChargePlaybook<UnstoppableMomentumReworkedAbility>(ActiveAbilityType.UnstoppableMomentumReworked);

/// <summary>
/// Same faction predicate as FearedInterrogatorPlaybook, under a separate weight.
/// </summary>
public sealed class VastreelPlaybook() : LikesFriendsPlaybook<VastreelAbility>(
    TriggeredAbilityType.Vastreel, "VASTREEL_AdjacentUBFriend", friend => friend.HasFaction(UnitFaction.Umbrathi));

public sealed class WebSprayPlaybook() : Playbook<WebSprayAbility>(ActiveAbilityType.WebSpray)
{
    /// <summary>
    /// The score is the number of enemies that the spray catches for this target. A target that
    /// catches just one is dropped.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetEnemiesSelector().Count(context), minUtility: 2);
}
