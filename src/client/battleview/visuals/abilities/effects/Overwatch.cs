using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

[Shows(EffectType.Overwatch_AutoAttack)]
public sealed class OverwatchEffectVisuals() : PosingEffectVisuals("OverwatchPosition")
{
    private const float JustShot = 4;
    private float _spentAt = float.MinValue;

    protected override IEnumerator DeactivateEffectInternal()
    {
        _spentAt = Clock.Now;
        return base.DeactivateEffectInternal();
    }

    /// <summary>If the unit is ready again after a shot, the ability that allows it is shown.</summary>
    protected override IEnumerator ActivateEffectInternal()
    {
        if (Clock.Now - _spentAt is >= 0 and < JustShot) AbilitySigns.Show(Views, TargetUnit, SignOf(TargetUnit), Element.Steel, 0.8f);
        return base.ActivateEffectInternal();
    }

    /// <summary>The symbol of the ability that keeps a unit on watch after a shot; null without one.</summary>
    internal static string? SignOf(AUnitView? unit) =>
        unit!.IsNullOrDisposed() ? null : unit!.GetAbility(TriggeredAbilityType.FiringPosition) != null ? "sandbags" : unit.GetAbility(TriggeredAbilityType.InescapableDeath) != null ? "reaper" : null;
}
