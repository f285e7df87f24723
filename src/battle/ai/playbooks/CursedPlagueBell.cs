namespace KalnBattle.AI;

/// <summary>Likes enemies whose blows the bell answers.</summary>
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
