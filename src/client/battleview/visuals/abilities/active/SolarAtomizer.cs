/*
 * Shows a charge and its later release as two separate abilities. SolarAtomizerVisuals draws
 * energy from the machines to the caster and then aims, while SolarAtomizer_AttackVisuals turns
 * him, plays his animation and lets the hits out in pulses. Both read tiles or units from the
 * effect refreshes in the message stream, and the attack takes its hits from the damage messages.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A charged sun releases its energy in several pulses.</summary>
[Shows(TriggeredAbilityType.SolarAtomizer_PendingAttack)]
public sealed class SolarAtomizer_AttackVisuals : APassiveAbilityVisualsBase
{
    /// <summary>
    /// Seconds for all pulses together, not for one: 0.5 / 3 gives a wait of about 0.17 after each.
    /// </summary>
    public float Duration = 0.5f;
    private const int Pulses = 3;
    private const float Shake = 0.5f;

    protected override GroupMessage? GetMainGroup() => RootGroup.GetGroupMessage(GroupType.Ability_AtomicGroup);

    protected override IEnumerator ExecuteInternal()
    {
        var damage = Utils.Stream.Messages.GetMessagesByEntity(GetGroupMessages(GroupType.Damage));
        var tiles = GetTileViewsFromEffectGroup(GetGroupMessages(GroupType.Effect_Refresh));
        Utils.Actions.Animate.SetAnimatorParameter(Caster, "ChargeIdle", false);
        // Without refreshed tiles there is no centre to turn to, so the caster keeps his
        // direction.
        if (tiles.Count > 0) yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(Utils.Board.Geometry.GetUnitsCenter(tiles));
        if (Caster.GetVisualElement("solarIdle") != null) Utils.Effects.VisualElements.StopParticleSystemsInVisualElement(Caster, "solarIdle");
        Utils.Actions.Animate.PlayCasterAbilityAnimationNow(ABaseUnitView.AbilityAnimationType.AuxiliaryAbility, UnitTimelines.Type.Ability1_2);
        // The explosion and the pulses wait for the "fire" event of the animation started just
        // above, so they match the movement.
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, "fire", delay1Frame: true);
        Utils.Effects.Camera.PlayCriticalAttackCameraShake(Shake);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound("explosion"));
        for (var pulse = 0; pulse < Pulses; pulse++)
        {
            foreach (var tile in tiles) ShowAt(tile, pulse == 0 ? "column" : "burst", 0.9f);
            foreach (var messages in damage.Values)
            {
                // Each pulse takes the message of the same index from every entity. One with two
                // messages is struck in pulses 0 and 1, and the length check leaves it out of
                // pulse 2.
                if (pulse < messages.Count && messages[pulse].Group is { } blow) Strike(blow);
            }
            Utils.Effects.Camera.PlayCriticalAttackCameraShake(Shake);
            yield return Utils.Flow.Wait.WaitForSeconds(Duration / Pulses);
        }
    }
}

/// <summary>Collects energy from all machines for the next attack.</summary>
[Shows(ActiveAbilityType.SolarAtomizer)]
public sealed class SolarAtomizerVisuals : StyledAbilityVisuals
{
    /// <summary>There is no attack yet. The caster only charges himself.</summary>
    protected override bool RunsFirst => true;

    /// <summary>
    /// The pattern fails for null as well as for an empty collection, and both fall back to the
    /// usual turn.
    /// </summary>
    protected override IEnumerator TurnToAim() => GetEffectRefreshingTiles(EffectType.SolarAtomizer_PendingTarget) is { Count: > 0 } tiles
        ? Utils.Actions.Rotate.WaitForCasterRotationTowards(Utils.Board.Geometry.GetUnitsCenter(tiles)) : base.TurnToAim();

    protected override IEnumerator Show()
    {
        yield return Draw(GetEffectRefreshingUnits(EffectType.MachineVengeance));
        yield return Aim();
    }
}
