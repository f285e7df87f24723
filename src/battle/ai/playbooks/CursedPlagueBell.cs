namespace KalnBattle.AI;

/// <summary>Prefers tiles next to chaos friends, and next to enemies whose melee attacks have the bell's damage type.</summary>
public sealed class CursedPlagueBellPlaybook()
    : LikesFriendsPlaybook<CursedPlagueBellAttackAbility>(
        TriggeredAbilityType.CursedPlagueBell, "CursedPlagueBell_AdjacentChaosFriend", friend => friend.HasTrait(UnitTrait.Chaos))
{
    protected override int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig)
    {
        var profile = Ability.GetDamageProfile();
        foreach (var weapon in enemy.GetComponent<WeaponsComponent>().Weapons)
            if (weapon.IsMelee && weapon.DamageProfileType == profile) return utilityConfig.Get("CursedPlagueBell_AdjacentPsychicEnemy");
        return 0;
    }
}
