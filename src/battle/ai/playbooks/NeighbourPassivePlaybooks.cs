/*
 * Rates positions by the friends and enemies adjacent to them. Playbooks override the utility of a
 * single neighbour, and some also filter the neighbours or cap how many count. Two generic bases
 * cover the common case of one configured weight per friend or enemy, and a third treats both
 * sides alike. The sealed classes mostly just supply an ability type, the name of a weight and
 * sometimes a condition. The weights are looked up by name in the UtilityConfig, so a name here
 * must match its configured spelling exactly.
 */
namespace KalnBattle.AI;

// Passive abilities whose owner likes to stand beside certain units.

/// <summary>For owners who like all friends beside them alike, or all that meet a condition.</summary>
/// <param name="weight">The name of what each of them is worth.</param>
public abstract class LikesFriendsPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight, Predicate<IEntity>? condition = null)
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    /// <summary>
    /// A null condition accepts each friend. A friend that fails the condition is worth 0, not a
    /// penalty.
    /// </summary>
    protected override int GetAdjacentFriendUtility(IEntity friend, UtilityConfig utilityConfig) =>
        condition == null || condition(friend) ? utilityConfig.Get(weight) : 0;
}

/// <summary>For owners who like all enemies beside them alike.</summary>
/// <inheritdoc cref="LikesFriendsPlaybook{TAbility}"/>
public abstract class LikesEnemiesPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight)
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    protected override int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig) => utilityConfig.Get(weight);
}

/// <summary>
/// Only friends of the Umbrathi faction earn the weight; other friends are neutral.
/// </summary>
public sealed class VastreelPlaybook() : LikesFriendsPlaybook<VastreelAbility>(
    TriggeredAbilityType.Vastreel, "VASTREEL_AdjacentUBFriend", friend => friend.HasFaction(UnitFaction.Umbrathi));

/// <summary>
/// Friends without a ranged weapon add nothing.
/// </summary>
public sealed class DefenderOfTheCommonWealPlaybook() : LikesFriendsPlaybook<DefenderOfTheCommonWealAbility>(
    TriggeredAbilityType.DefenderOfTheCommonWeal, "DefenderOfTheCommonWeal_AdjacentFriend", friend => friend.HasRangedWeapon());

public sealed class DrawFirePlaybook() : LikesFriendsPlaybook<DrawFireAbility>(TriggeredAbilityType.DrawFire, "DRAWFIRE_AdjacentFriend");

public sealed class FearedInterrogatorPlaybook() : LikesFriendsPlaybook<FearedInterrogatorAbility>(
    TriggeredAbilityType.FearedInterrogator, "FearedInterrogator_AdjacentUBFriend", friend => friend.HasFaction(UnitFaction.Umbrathi));

public sealed class GuardianOrganismPlaybook()
    : LikesFriendsPlaybook<GuardianOrganismAbility>(TriggeredAbilityType.GuardianOrganism, "GuardianOrganism_AdjacentFriend");

public sealed class BodjitForceFieldPlaybook()
    : LikesFriendsPlaybook<BodjitForceFieldAbility>(TriggeredAbilityType.BodjitForceField, "BODJITFORCEFIELD_AdjacentFriend");

public sealed class MedicusVerimontPlaybook()
    : LikesFriendsPlaybook<MedicusVerimontAbility>(TriggeredAbilityType.MedicusVerimont, "MEDICUSVERIMONT_AdjacentFriend");

public sealed class MedivarkPlaybook() : LikesFriendsPlaybook<MedivarkAbility>(TriggeredAbilityType.Medivark, "MEDIVARK_AdjacentFriend");

public sealed class PsychicFortressPlaybook()
    : LikesFriendsPlaybook<PsychicFortressAbility>(TriggeredAbilityType.PsychicFortress, "PSYCHICFORTRESS_AdjacentFriend");

public sealed class RitesOfBattlePlaybook()
    : LikesFriendsPlaybook<RitesOfBattleAbility>(TriggeredAbilityType.RitesOfBattle, "RITESOFBATTLE_AdjacentFriend");

/// <summary>
/// The condition tests a trait, not a faction, so a Chaos friend of any faction counts.
/// </summary>
public sealed class TaintedMedivarkPlaybook() : LikesFriendsPlaybook<TaintedMedivarkAbility>(
    TriggeredAbilityType.TaintedMedivark, "TAINTEDMEDIVARK_AdjacentChaosFriend", friend => friend.HasTrait(UnitTrait.Chaos));

public sealed class LethalMiasmaPlaybook() : LikesEnemiesPlaybook<LethalMiasmaAbility>(TriggeredAbilityType.LethalMiasma, "LETHALMIASMA_AdjacentEnemy");

public sealed class MartialApotheosisPlaybook()
    : LikesEnemiesPlaybook<MartialApotheosisAbility>(TriggeredAbilityType.MartialApotheosis, "MARTIALAPOTHEOSIS_AdjacentEnemy");

/// <summary>One enemy is as good as many.</summary>
public sealed class LivingLightningPlaybook()
    : LikesEnemiesPlaybook<LivingLightningAbility>(TriggeredAbilityType.LivingLightning, "LIVINGLIGHTNING_AdjacentEnemy")
{
    /// <summary>
    /// Caps the count, so three adjacent enemies are worth one weight instead of three.
    /// </summary>
    protected override int GetMaxAdjacentEnemiesToCount() => 1;
}

/// <summary>One machine to repair is as good as many.</summary>
public sealed class FabricatorClawArrayPlaybook()
    : LikesFriendsPlaybook<FabricatorClawArrayAbility>(TriggeredAbilityType.FabricatorClawArray, "FABRICATORCLAWARRAY_AdjacentFriend")
{
    protected override int GetMaxAdjacentFriendsToCount() => 1;

    /// <summary>
    /// The base gets no condition here, so this filter alone decides which friends count. Both
    /// tests must pass: a mechanical friend that cannot be repaired is dropped, and so is one that
    /// is not mechanical.
    /// </summary>
    protected override List<IEntity> FilterAdjacentFriends(List<IEntity> adjacentFriends) =>
        adjacentFriends.FindAll(friend => friend.HasTrait(UnitTrait.Mechanical) && Query.CanBeRepaired(friend, HealScope.Unit));
}

/// <summary>One decoy is as good as many.</summary>
public sealed class SpiritualLeaderPlaybook()
    : LikesFriendsPlaybook<SpiritualLeaderAbility>(TriggeredAbilityType.SpiritualLeader, "SPIRITUALLDEADER_AdjacentDecoy")
{
    protected override int GetMaxAdjacentFriendsToCount() => 1;
    /// <summary>
    /// Does the work of a condition: only decoys remain, and the cap above then lets one of them
    /// count.
    /// </summary>
    protected override List<IEntity> FilterAdjacentFriends(List<IEntity> adjacentFriends) => adjacentFriends.FindAll(friend => friend.HasTrait(UnitTrait.Decoy));
}

public sealed class ExplosiveMaladiesPlaybook()
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<ExplosiveMaladiesAbility>(TriggeredAbilityType.ExplosiveMaladies)
{
    /// <summary>
    /// The order matters for a friend that fits both cases: a ranged Chaos friend gets the ranged
    /// weight only. The Chaos weight is thus for friends without a ranged weapon, and a friend with
    /// neither is worth 0.
    /// </summary>
    protected override int GetAdjacentFriendUtility(IEntity friend, UtilityConfig utilityConfig) =>
        friend.HasRangedWeapon() ? utilityConfig.Get("EXPLOSIBEMALADIES_AdjacentRangedFriend")
        : friend.HasTrait(UnitTrait.Chaos) ? utilityConfig.Get("EXPLOSIBEMALADIES_AdjacentChoasMeleeFriend")
        : 0;
}

public sealed class HatefulAssaultPlaybook() : AdjacentUnitPreferenceTriggeredAbilityPlaybook<HatefulAssaultAbility>(TriggeredAbilityType.HatefulAssault)
{
    /// <summary>
    /// Each enemy earns one of two weights, so even one without a ranged weapon has a configured
    /// value.
    /// </summary>
    protected override int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig) =>
        utilityConfig.Get(enemy.HasRangedWeapon() ? "HATEFULASSAULT_AdjacentEnemyRanged" : "HATEFULASSAULT_AdjacentEnemyDefault");
}

/// <summary>Likes enemies whose blows the bell answers.</summary>
public sealed class CursedPlagueBellPlaybook()
    : LikesFriendsPlaybook<CursedPlagueBellAttackAbility>(
        TriggeredAbilityType.CursedPlagueBell, "CursedPlagueBell_AdjacentChaosFriend", friend => friend.HasTrait(UnitTrait.Chaos))
{
    /// <summary>
    /// Extends the friend preference inherited from the base with one for enemies, so both sides
    /// add to the position.
    /// </summary>
    protected override int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig)
    {
        var profile = Ability.GetDamageProfile();
        // Returns at the first melee weapon with the same damage profile as the ability, so an
        // enemy with two such weapons counts once. A ranged weapon with that profile does not
        // count.
        foreach (var weapon in enemy.GetComponent<WeaponsComponent>().Weapons)
            if (weapon.IsMelee && weapon.DamageProfileType == profile) return utilityConfig.Get("CursedPlagueBell_AdjacentPsychicEnemy");
        return 0;
    }
}

/// <summary>Likes whatever may blow up, whoever it belongs to.</summary>
public abstract class AUnbridledCarnagePlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType)
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    /// <summary>
    /// Both overrides lead to the same method, so an explosive is worth the same whichever side it
    /// is on.
    /// </summary>
    protected override int GetAdjacentFriendUtility(IEntity friend, UtilityConfig utilityConfig) => GetUtility(friend, utilityConfig);
    protected override int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig) => GetUtility(enemy, utilityConfig);

    /// <summary>
    /// Needs the object trait as well as explosive behaviour, so a unit that is like an explosive
    /// but not an object is worth 0.
    /// </summary>
    private static int GetUtility(IEntity unit, UtilityConfig utilityConfig) =>
        unit.HasTrait(UnitTrait.Object) && unit.IsLikeExplosive() ? utilityConfig.Get("UNBRIDLEDCARNAGE_AdjacentExplosive") : 0;
}

public sealed class UnbridledCarnagePlaybook() : AUnbridledCarnagePlaybook<UnbridledCarnageAbility>(TriggeredAbilityType.UnbridledCarnage);

/// <summary>
/// Shares the weight of the playbook above, so changing that weight affects both abilities.
/// </summary>
public sealed class UnbridledCarnageReworkedPlaybook()
    : AUnbridledCarnagePlaybook<UnbridledCarnageReworkedAbility>(TriggeredAbilityType.UnbridledCarnageReworked);
