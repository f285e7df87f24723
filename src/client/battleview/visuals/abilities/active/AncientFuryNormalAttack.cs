using KalnBattle;

namespace KalnClient;

/// <summary>A rocket for each victim, and bolts for all further hits.</summary>
[Shows(ActiveAbilityType.AncientFury_NormalAttack)]
public sealed class AncientFuryNormalAttackVisuals : SpecialNormalAttackVisuals
{
    /// <summary>From near there is no way to fly: it is beside itself, and all around feel it.</summary>
    protected override void ShowBlow(IBoardElementView? struck)
    {
        ShowAt(Caster, "ring", 1.5f);
    }

    protected override void AttackTarget(int index, float delay, bool executeAllRemainingHits)
    {
        var usual = _weaponWeaponVisualConfig;
        if (usual?.AttackProjectile != null && TryGetTargetByNumber(index) is { } target && HitTargets.FindIndex(other => other.EntityId == target.EntityId) == index)
            _weaponWeaponVisualConfig = new()
            {
                AnimationType = usual.AnimationType, AttackProjectile = AbilityArt.Projectile(Element, isHeavy: true, Thing), AlignHitToProjectileDirection = true, HitEffectScale = usual.HitEffectScale,
                MinimumCameraShake = AbilityVisualsUtils.CameraShake.Minor, SoundConfig = usual.SoundConfig,
            };
        base.AttackTarget(index, delay, executeAllRemainingHits);
        _weaponWeaponVisualConfig = usual;
    }
}
