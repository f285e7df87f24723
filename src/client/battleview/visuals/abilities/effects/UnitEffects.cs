/*
 * Ties single battle effects to what the player sees of them on a unit or a tile. The classes
 * override steps of their base, such as ReceiveEffectInternal when an effect arrives and
 * LoseEffectInternal when it goes, and change which object is shown, where it stands or how long
 * it stays. Two of them work as a pair: FearedInterrogatorEffectVisuals, on a frightened unit,
 * looks up FearedInterrogatorEffectOwnerVisuals at the effect's source and enters its unit in the
 * list of targets there, or strikes it off.
 */
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// Visuals of single effects. Those without a body show what their base shows.

[Shows(EffectType.Catalyst_ExtraArmor_Effect, EffectType.Catalyst_ExtraBlockDamage_Effect, EffectType.Catalyst_ExtraBlockChance_Effect)]
public sealed class CatalystEffectVisuals : DefaultUnitEffectVisuals
{
    [FromView] public SceneObject Effect1Leviathan = null!, Effect2Kronos = null!, Effect3Gorgon = null!;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (TargetUnit == null) yield break;
        // Chosen before the base runs, so that the base finds the right object in Effect. A unit
        // with the id GuildBoss1Npc2VharrSkitterlingKronos gets Effect2Kronos, and one with an id
        // not listed keeps the Effect that is already set.
        Effect = TargetUnit.UnitId switch
        {
            "GuildBoss1Npc1VharrSkitterlingLeviathan" => Effect1Leviathan,
            "GuildBoss1Npc2VharrSkitterlingKronos" => Effect2Kronos,
            "GuildBoss1Npc3VharrSkitterlingGorgon" => Effect3Gorgon,
            _ => Effect,
        };
        yield return base.ReceiveEffectInternal();
    }
}

/// <summary>Looks different to friend and foe.</summary>
[Shows(EffectType.BrunhalRocketLauncher, EffectType.BrunhalRocketLauncher_PendingTarget, EffectType.BrunhalRocketLauncher_SpottedTarget)]
public sealed class BrunhalRocketLauncher_EffectVisuals : DefaultTileEffectVisuals
{
    [FromView] public SceneObject EnemyEffect = null!;
    [FromView] public Vector3 Offset;
    private bool _friendly;

    protected override IEnumerator ReceiveEffectInternal()
    {
        // Compares the player at this device with the current player, not with the owner of the
        // source. A step without a source leaves the value as it was, which is false at first and
        // so leads to EnemyEffect. It is set before the base call because InstantiateEffect reads
        // it.
        if (Step.Tags.ContainsKey(TagKey.Effect_SourceId)) _friendly = Query.PlayerIdOfHumanOnThisDevice() == Query.GetCurrentPlayerEntityId();
        yield return base.ReceiveEffectInternal();
    }

    protected override SceneObject InstantiateEffect(TileView tile)
    {
        var effect = Place(_friendly ? Effect : EnemyEffect, tile);
        // One Offset serves both sides with opposite signs: (0, 0, 1) moves the friendly effect by
        // 1 along Z and the hostile one by -1.
        effect.Transform.Position += _friendly ? Offset : -Offset;
        return effect;
    }
}

[Shows(EffectType.VisionsOfHeresy_ExtraPierceMelee, EffectType.VisionsOfHeresy_ExtraPierceRanged)]
public sealed class VisionsOfHeresyEffectVisuals : DefaultUnitEffectVisuals
{
    protected override IEnumerator ReceiveEffectInternal()
    {
        // Takes the place of the base's receive step, so that the effect is there at once.
        ShowEffect(fadeIn: false);
        yield break;
    }
}

/// <summary>An object on the tile for each time that it has the effect.</summary>
[Shows(EffectType.ValkyrieStrike_Effect, EffectType.EnvValkyrieStrike, EffectType.ValkyrieStrike_PendingTarget)]
public sealed class ValkyrieStrike_EffectVisuals : ATriggeredEffectVisualsBase
{
    [FromView] public SceneObject Effect = null!;
    /// <summary>
    /// Keyed by effect id, so that losing one of several effects on a tile removes the object of
    /// that one and leaves the others.
    /// </summary>
    private readonly Dictionary<int, SceneObject> _effectInstances = [];

    protected override IEnumerator ReceiveEffectInternal()
    {
        // Without an id the object could not be found again when the effect is lost, so none is
        // made.
        if (Effect == null || TargetTile == null || !Step.Tags.TryGetValue(TagKey.Effect_Id, out var id)) yield break;
        var instance = Utils.Effects.Instantiate.InstantiateEffectAt(Effect, TargetTile.PositionWithOffset);
        instance.Transform.SetParent(TargetTile.Transform);
        instance.Name += $" for effectId {id}";
        Utils.Effects.Fade.FadeIn(instance);
        _effectInstances[id] = instance;
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // Remove finds the object and forgets it in one go, so a second loss of the same id does
        // nothing.
        if (Step.Tags.TryGetValue(TagKey.Effect_Id, out var id) && _effectInstances.Remove(id, out var instance)) Utils.Effects.Fade.FadeOutAndDestroy(instance);
        yield break;
    }
}

/// <summary>Where a unit has stood, and can return to: a picture of it stays there.</summary>
[Shows(EffectType.Phantasm, EffectType.EchoesFromTheVoid_Revive)]
public class PhantasmEffectVisuals : DefaultTileEffectVisuals
{
    [FromView] public float fadeInDelay = 0.3f;
    private SceneObject? _image;
    /// <summary>
    /// The routine that runs Appear, kept so that Cleanup can stop it during the delay.
    /// </summary>
    private Routine? _appearing;

    protected virtual Element Element => Element.Psychic;

    /// <summary>Ends at once: the battle goes on while the picture appears.</summary>
    protected override IEnumerator ReceiveEffectInternal()
    {
        // Receiving the effect again replaces the former picture instead of adding a second one.
        Cleanup();
        var source = Utils.Board.Units.Get(TagKey.Effect_SourceId);
        if (TargetTile != null) _image = AfterImage.Stay(source, Element, TargetTile.UnitPositionWithOffset(false));
        // The rotation is read now, because the unit may have turned or gone by the time the delay
        // is over. Without a unit it is null, and the effect keeps its own rotation.
        _appearing = Run(Appear(source, source?.Transform.Rotation));
        yield break;
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // As long as the tile has another such effect, the picture is still needed.
        if (!HasAnotherEffect) Cleanup();
        yield return base.LoseEffectInternal();
    }

    protected override void OnDisabled() => Cleanup();

    /// <summary>
    /// Runs beside the battle. A derived class can add to it after the base part, when
    /// _effectInstance is filled if there was something to show.
    /// </summary>
    protected virtual IEnumerator Appear(UnitView? source, Quaternion? rotation)
    {
        yield return Utils.Flow.Wait.WaitForSeconds(fadeInDelay);
        // The base's receive step, held back until here, makes the effect, so the rotation can be
        // set just after it.
        yield return base.ReceiveEffectInternal();
        if (_effectInstance != null && rotation is { } turn) _effectInstance.Transform.Rotation = turn;
        _image?.SetActive(true);
    }

    /// <summary>What has not appeared yet must not do so afterwards: nobody would take it away.</summary>
    protected virtual void Cleanup()
    {
        if (_appearing != null) Stop(_appearing);
        Destroy(_image);
        (_appearing, _image) = (null!, null!);
    }
}

/// <summary>
/// Shows no object of its own, but switches a parameter of the unit's animator on with the effect
/// and off with its loss.
/// </summary>
[Shows(EffectType.MartialSuperiority_Visual)]
public sealed class MartialSuperiorityEffectVisuals : AUnitEffectVisualsBase
{
    [FromView] public string GuardPositionAnimatorParameterName = "GuardPosition";

    protected override IEnumerator ReceiveEffectInternal() => Guard(true);
    protected override IEnumerator LoseEffectInternal() => Guard(false);

    private IEnumerator Guard(bool isOn)
    {
        TargetUnit?.SetAnimatorParameter(GuardPositionAnimatorParameterName, isOn);
        yield break;
    }
}

/// <summary>
/// Nothing is seen when the effect arrives; the unit plays its timeline when the effect is lost.
/// Neither step calls the base.
/// </summary>
[Shows(EffectType.MomentShackle_ExtraBlockChance, EffectType.MomentShackle_ExtraBlockDamage, EffectType.MomentShackle_Attack)]
public sealed class MomentShackleEffectVisuals : DefaultUnitEffectVisuals
{
    protected override IEnumerator ReceiveEffectInternal() { yield break; }

    protected override IEnumerator LoseEffectInternal()
    {
        TargetUnit?.PlayTimeline(UnitTimelines.Type.Ability1_2);
        yield break;
    }
}

/// <summary>The unit waits unseen beside the board until it strikes.</summary>
[Shows(EffectType.FlarretsStrike_TeleportingIn)]
public sealed class FlarretsStrikeEffectVisuals : DefaultUnitEffectVisuals
{
    private const float FadeTime = 0.25f;

    protected override IEnumerator DeactivateEffectInternal()
    {
        ShowUnit();
        yield break;
    }

    /// <summary>
    /// Brings the unit back in a single step. Nothing here waits for the fade, so the bar and the
    /// spawn triggers start while the unit is still fading in over 0.25 seconds.
    /// </summary>
    private void ShowUnit()
    {
        if (TargetUnit == null) return;
        TargetUnit.GetVisualElement("RocketFX")?.SetActive(true);
        TargetUnit.PlayFadeIn(fadeTime: FadeTime);
        TargetUnit.ShowHealthAndArmorBar();
        Utils.Actions.Animate.SetAnimatorTrigger(TargetUnit, "InitSpawnPose");
        Utils.Actions.Animate.SetAnimatorTrigger(TargetUnit, "Spawn");
    }
}

[Shows(EffectType.FuelledByFury_ExtraDamage)]
public sealed class FuelledByFuryDamageEffectVisuals : DefaultUnitEffectVisuals
{
    /// <summary>
    /// A higher level goes through the receive step again, so that the effect is shown anew.
    /// </summary>
    protected override IEnumerator OnEffectLevelIncreased() => ReceiveEffectInternal();
}

/// <summary>Smoke runs from the owner past all whom he frightens, and back.</summary>
[Shows(EffectType.FearedInterrogator_Owner)]
public sealed class FearedInterrogatorEffectOwnerVisuals : DefaultUnitEffectVisuals
{
    [FromView] public ProjectileAnimationEventConfig Projectile = null!;
    [FromView] public float DelayBetweenSmokes = 1.5f;
    [FromView(Optional = true)] public SceneObject? BackpackSmoke;
    private const float HeightOffset = 0.5f;
    /// <summary>
    /// Sorted by facing value, highest first, which is the order in which the smoke passes them.
    /// </summary>
    private List<UnitView> _targets = [];
    private UnitView? _valdrek;
    /// <summary>
    /// The projectile under way, or null when it has finished or been released.
    /// </summary>
    private MultiTargetProjectile? _current;
    /// <summary>
    /// The first is the full smoke for when nobody is frightened, the second a thinner one for
    /// while smoke runs along the targets.
    /// </summary>
    private ParticleSystem? _smokeBackpack = null!, _smokeBackpackAlt = null!;

    public void AddTargetToList(UnitView newTarget)
    {
        if (_valdrek!.IsNullOrDisposed()) return;
        _targets.Add(newTarget);
        // The values are computed for the whole list, as the new target has to find its place
        // among the others. A target without a value is sorted as if it had the default one.
        var facing = Utils.Board.Geometry.GetFacingValuesForArcSingleSide(_valdrek, _targets);
        _targets = [.. _targets.OrderByDescending(target => facing.GetValueOrDefault(target))];
        // The projectile under way still follows the former list, so the loop starts over with the
        // new one.
        Restart();
    }

    public void RemoveTargetFromList(UnitView oldTarget)
    {
        if (_valdrek!.IsNullOrDisposed()) return;
        // The remaining targets keep their order, so there is no need to sort again.
        _targets.Remove(oldTarget);
        Restart();
    }

    protected override IEnumerator ReceiveEffectInternal()
    {
        // Has to come first: FindSmoke and Smoke read it, and until it is set, adding or removing
        // a target returns at once.
        _valdrek = Utils.Board.Units.Get(TagKey.Effect_SourceId);
        (_smokeBackpack, _smokeBackpackAlt) = (FindSmoke("RightSmoke", 1), FindSmoke("RightSmokeAlt", 0.6f));
        Run(Smoke());
        yield return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        yield return base.LoseEffectInternal();
        if (_valdrek!.IsNullOrDisposed()) yield break;
        // Ends the loop before the full smoke is played, or the next round could switch it off
        // again.
        StopAll();
        Utils.Effects.Particles.Play(_smokeBackpack);
    }

    protected override void OnDisabled()
    {
        // The loop is stopped before the projectile is released, so that it cannot send out
        // another.
        StopAll();
        CleanUp();
        Utils?.Effects.Particles.Play(_smokeBackpack);
    }

    private void Restart()
    {
        // The new Smoke begins with CleanUp, which also takes away the projectile under way.
        StopAll();
        Run(Smoke());
    }

    /// <summary>A model without it gets it at his back.</summary>
    /// <param name="size">There is less of it while the rest runs from enemy to enemy.</param>
    private ParticleSystem? FindSmoke(string element, float size)
    {
        if (_valdrek == null) return null;
        // What is made here is registered under the element's name, so that the next search finds
        // it and no second one is made.
        if (_valdrek.GetVisualElement(element) == null && Utils.Effects.Instantiate.InstantiateEffectOn(BackpackSmoke, _valdrek, UnitViewPivotPoint.Chest) is { } made)
        {
            made.Transform.LocalScale = new(size);
            // The offset is 0.8 up and 0.5 back as the unit sees it. For a unit turned by half a
            // circle, -0.5 along Z becomes 0.5, which is still behind its back.
            made.Transform.Position += Vector3.Transform(new(0, 0.8f, -0.5f), _valdrek.Transform.Rotation);
            _valdrek.AddVisualElement(element, made);
        }
        return _valdrek.GetVisualElement(element)?.Get<ParticleSystem>();
    }

    /// <summary>
    /// Runs until the unit is gone or the routine is stopped. Each round picks the smoke that suits
    /// the present number of targets and, if there are any, sends a projectile along them.
    /// </summary>
    private IEnumerator Smoke()
    {
        CleanUp();
        while (!_valdrek!.IsNullOrDisposed())
        {
            var (shown, hidden) = _targets.Count == 0 ? (_smokeBackpack, _smokeBackpackAlt) : (_smokeBackpackAlt, _smokeBackpack);
            Utils.Effects.Particles.Stop(hidden);
            Utils.Effects.Particles.Play(shown);
            if (_targets.Count > 0)
            {
                // The unit is both the first and the last stop: two targets make a path of four
                // points. A projectile that finishes clears _current just when it is still the
                // latest one, because with a short delay the next may already be on its way.
                _current = Utils.Effects.Projectiles.SpawnMultiTargetProjectileFollowingSpline(
                    [_valdrek!, .. _targets, _valdrek!], Projectile, _valdrek!.GetPivotPoint(UnitViewPivotPoint.WeaponTip2).Position, UnitViewPivotPoint.Base, HeightOffset,
                    onFinished: finished => _current = _current == finished ? null : _current);
            }
            // Each round takes at least one frame, whatever the delay is set to.
            yield return null;
            yield return Utils.Flow.Wait.WaitForSeconds(DelayBetweenSmokes);
        }
    }

    private void CleanUp()
    {
        // Goes back to the pool instead of being destroyed, and is forgotten afterwards so that it
        // is not released twice.
        if (_current != null) EffectPool.Release(_current.SceneObject);
        _current = null;
    }
}

/// <summary>Tells the owner's visuals whom it frightens.</summary>
[Shows(EffectType.FearedInterrogator_Target)]
public sealed class FearedInterrogatorEffectVisuals : DefaultUnitEffectVisuals
{
    private FearedInterrogatorEffectOwnerVisuals? _valdrekVisual;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (Utils.Board.Units.Get(TagKey.Effect_SourceId) is { } source && TargetUnit != null)
        {
            var name = EffectType.FearedInterrogator_Owner.ToString();
            // The name tells the visuals of the owner's effect from others of this type below the
            // same unit. They must exist by now, or this unit is not entered as a target, unless
            // visuals found earlier are still held.
            _valdrekVisual = Array.Find(
                source.ContainerTransform.GetInChildren<FearedInterrogatorEffectOwnerVisuals>(), visuals => visuals.SceneObject.Name == name) ?? _valdrekVisual;
            _valdrekVisual?.AddTargetToList(TargetUnit);
        }
        yield return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // Uses the visuals found on receiving; if there were none, there is nothing to strike off.
        if (TargetUnit != null) _valdrekVisual?.RemoveTargetFromList(TargetUnit);
        yield return base.LoseEffectInternal();
    }
}

/// <summary>
/// For the classes from here on, the attribute and the choice of base are all that matters: the
/// base decides whether the effect belongs to a tile or to a unit.
/// </summary>
[Shows(EffectType.AnnihilatorBeam_PendingAttack)]
public sealed class AnnihilatorBeam_EffectVisuals : DefaultTileEffectVisuals;
[Shows(EffectType.CallGnawerSwarms_PendingSummon)]
public sealed class CallGnawerSwarms_PendingSpawn_EffectVisuals : DefaultTileEffectVisuals;
[Shows(EffectType.GazeOfOstrevan_PendingAttack)]
public sealed class GazeOfOstrevanPendingAttackEffectVisuals : DefaultUnitEffectVisuals;
[Shows(EffectType.GunnersKillOnSight_MarkedTile)]
public sealed class GunnerKillOnSight_MarkEffectVisuals : DefaultTileEffectVisuals;
[Shows(EffectType.LordOfTheHost_ExtraDamage)]
public sealed class LordOfTheHost_ExtraDamageEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.MasterOfTheTutelaries)]
public sealed class MasterOfTheTutelariesEffectVisuals : DefaultUnitEffectVisuals;
[Shows(EffectType.NeedsMorePokka_PendingTarget)]
public sealed class NeedsMorePokka_EffectVisuals : DefaultTileEffectVisuals;
[Shows(EffectType.PoundThemToDust_PendingTarget)]
public sealed class PoundThemToDust_PendingTargetEffectVisuals : DefaultTileEffectVisuals;
/// <summary>
/// Unlike its neighbours it hands its base a value, the pose "Aiming".
/// </summary>
[Shows(EffectType.SeekerMissileFrequencyLock_Aiming)]
public sealed class SeekerMissileFrequencyLockAimingEffectVisuals() : PosingEffectVisuals("Aiming");
[Shows(EffectType.SeekerMissileFrequencyLock_Target)]
public sealed class SeekerMissileFrequencyLockTargetEffectVisuals : DefaultUnitEffectVisuals;
[Shows(EffectType.TunnelingHorror_PendingSummon)]
public sealed class TunnelingHorror_PendingSpawn_EffectVisuals : DefaultTileEffectVisuals;
