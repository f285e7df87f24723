/*
 * Gives a unit a pose, a worn object, a line or a reaction to blocks while a state lasts, and
 * takes it back afterwards. Classes that wear something change the unit in PutOn and undo it in
 * TakeOff. The others pair ReceiveEffectInternal with LoseEffectInternal, where HasAnotherEffect
 * can hold back the undoing. Fields keep the objects and values that were changed, because the
 * undoing needs exactly those. Classes without a body leave everything to their base.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// What somebody gets or loses: the thing tells from whom. What stays to be seen is told by the signs of its state

[Shows(EffectType.GuardAttack)]
public sealed class GuardVisuals() : PosingEffectVisuals("GuardPosition");

/// <summary>His falcon keeps watch.</summary>
[Shows(EffectType.HawkEye_ExtraRange)]
public sealed class HawkEyeVisuals : WearingEffectVisuals
{
    private const string YzmethVisualElementName = "Yzmeth";
    /// <summary>
    /// At 1.6 radians in a second, one round of the falcon takes about 3.9 seconds.
    /// </summary>
    private const float Size = 0.24f, Around = 1.1f, RadiansInSecond = 1.6f, Bobs = 0.12f;

    /// <summary>
    /// The unit must not be null, as its container is needed at once to hold the falcon.
    /// </summary>
    protected override SceneObject PutOn(UnitView? unit)
    {
        var falcon = EngineObject.Clone(AbilityArt.Thing("falcon", Element, Gesture.Fly), unit!.ContainerTransform);
        (falcon.Name, falcon.Transform.LocalScale) = (YzmethVisualElementName, new(Size));
        // The clone is switched on here, so it is seen even if the thing it was cloned from is
        // inactive.
        falcon.SetActive(true);
        // The falcon hangs on the unit's container but circles the head pivot, so its height
        // follows the head.
        var flight = falcon.Add<Orbit>();
        (flight.Origin, flight.Radius, flight.Speed, flight.Magnitude) = (unit.GetPivotPoint(UnitViewPivotPoint.Head), Around, RadiansInSecond, Bobs);
        // TakeOff finds the falcon by this name, so both have to use the same constant.
        unit.AddVisualElement(YzmethVisualElementName, falcon);
        return falcon;
    }

    protected override void TakeOff()
    {
        // The unit gives up its entry before the base deals with the worn falcon. For a disposed
        // unit only the base step is left.
        if (TargetUnit is { IsDisposed: false } unit) unit.RemoveVisualElement(YzmethVisualElementName);
        base.TakeOff();
    }
}

[Shows(EffectType.WarConstruct_CounterAttack)]
public sealed class WarConstruct_CounterAttackEffectVisuals() : PosingEffectVisuals("OverwatchPosition");

/// <summary>Whoever has prepared an attack stands ready until it comes, or cannot come any more.</summary>
[Shows(
    EffectType.PrecisionShot_Aim, EffectType.NeedsMorePokka_PendingAttack, EffectType.HereWeCome_PendingAttack, EffectType.TheLantern_PendingAttack,
    EffectType.TheWailingDoomSweeps_PendingAttack, EffectType.TheWailingDoomStrikes_PendingAttack, EffectType.TheWrathOfUlveshUnleashed_PendingAttack,
    EffectType.OverwhelmingWrath_PendingAttack, EffectType.SolarAtomizer_PendingAttack)]
public sealed class PendingAttackVisuals() : PosingEffectVisuals("")
{
    /// <summary>
    /// The pose depends on which of the listed types is shown, so it is chosen at each read.
    /// NeedsMorePokka and TheLantern have no arm and get LoadingIdle, as would a type that is added
    /// to the list alone.
    /// </summary>
    protected override string Pose => EffectType switch
    {
        EffectType.PrecisionShot_Aim => "Aiming",
        EffectType.TheWailingDoomStrikes_PendingAttack => "Strikes", EffectType.TheWailingDoomSweeps_PendingAttack => "Sweeps", EffectType.TheWrathOfUlveshUnleashed_PendingAttack => "Unleashed",
        EffectType.HereWeCome_PendingAttack or EffectType.SolarAtomizer_PendingAttack => "ChargeIdle", EffectType.OverwhelmingWrath_PendingAttack => "AbilityIdle", _ => "LoadingIdle",
    };
}

/// <summary>A line holds the two together. The bond ends with one of them.</summary>
[Shows(EffectType.IceElementalBond)]
public sealed class IceElementalBondVisuals() : PosingEffectVisuals("SummonStart")
{
    /// <summary>
    /// Null as long as no line is drawn, which is also what allows a new one.
    /// </summary>
    private PersistentLineRenderer? _line;

    protected override IEnumerator ReceiveEffectInternal()
    {
        yield return base.ReceiveEffectInternal();
        ShowBond();
        // The other unit is found through the BondedId tag of the current step. If it is missing
        // or disposed, the unit has its pose but no line. A second receive doesn't draw a second
        // line.
        if (_line == null && !TargetUnit!.IsNullOrDisposed() && Utils.Stream.Info.GetUnit(Step, TagKey.BondEffect_BondedId) is { IsDisposed: false } other)
            _line = Utils.Effects.Instantiate.ShowLineRendererBetween(TargetUnit, other, AbilityArt.Line(Element));
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // Happens at the call, before the base coroutine is stepped, and without asking for
        // HasAnotherEffect.
        RemoveLine();
        return base.LoseEffectInternal();
    }

    /// <summary>
    /// Covers visuals that are destroyed before the effect is lost. After a normal loss _line is
    /// null and nothing happens.
    /// </summary>
    protected override void OnDestroyed() => RemoveLine();

    private void RemoveLine()
    {
        // Destroys the object that carries the renderer, not just the renderer.
        if (_line != null) Destroy(_line.SceneObject);
        _line = null;
    }
}

/// <summary>A block that hurts whoever struck.</summary>
[Shows(EffectType.AnvilShield_AdditionalBlock)]
public sealed class AnvilShieldEffectVisual : StyledEffectVisuals
{
    /// <summary>
    /// The unit whose event is subscribed to. It is kept apart from TargetUnit so that the handler
    /// is taken from the same unit that got it.
    /// </summary>
    private UnitView? _watched;

    protected override IEnumerator ReceiveEffectInternal()
    {
        // Remembers the unit and subscribes in one step. A repeated receive finds _watched set and
        // adds no second handler, which would show each block twice.
        if (_watched == null && TargetUnit != null) (_watched = TargetUnit).OnBlockAnimationPlay += OnBlock;
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // The unit still blocks with the shield while HasAnotherEffect is true, so the
        // subscription is kept until the last loss.
        if (_watched != null && !HasAnotherEffect)
        {
            _watched.OnBlockAnimationPlay -= OnBlock;
            _watched = null;
        }
        return base.LoseEffectInternal();
    }

    private void OnBlock(Vector3? from, UnitView attacker)
    {
        // The ward belongs to the blocking unit, so it is shown even when the attacker no longer
        // exists.
        this.ShowAt(TargetUnit, "ward", Element, 0.8f);
        if (attacker.IsNullOrDisposed()) return;
        attacker.PlayOnlyHitAnimation();
        this.ShowAt(attacker, "slash", Element, 0.7f);
    }
}

/// <summary>A double: violet light lies over it, and smoke is about it, as long as it lives.</summary>
[Shows(EffectType.Clone_Child)]
public sealed class TreasonOfZavrith_CloneChild_EffectVisuals : WearingEffectVisuals
{
    /// <summary>
    /// Each renderer with the very material that was added to it, so that TakeOff can take out just
    /// this one.
    /// </summary>
    private readonly List<(Renderer Body, Material Light)> _lit = [];

    protected override SceneObject? PutOn(UnitView? unit)
    {
        // A renderer without a shared material is passed over and gets no entry, so it isn't
        // touched later either.
        foreach (var body in unit!.PooledView.SkinnedMeshRenderers)
            if (body.SharedMaterial != null) _lit.Add((body, Utils.Effects.AddNewMaterialToRenderer(body, Materials.Spirit(Element))));
        return Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("shadow", Element, 0.7f), unit, UnitViewPivotPoint.Base);
    }

    protected override void TakeOff()
    {
        base.TakeOff();
        // Filters the present materials and doesn't put back an old list, so others that were
        // added in the meantime stay. Renderers that are gone are skipped.
        foreach (var (body, light) in _lit)
            if (body != null) body.SharedMaterials = [.. body.SharedMaterials.Where(material => material != light)];
        // Otherwise the next TakeOff would go through the old pairs again.
        _lit.Clear();
    }
}

/// <summary>Whoever is caught shrinks and floats, until the bars break.</summary>
[Shows(EffectType.GlimbrassCage_Effect)]
public sealed class GlimbrassCageEffectVisuals : WearingEffectVisuals
{
    /// <summary>
    /// The two TargetUnitCaged values are for the unit, the first three for the cage. SmallestShare
    /// keeps a huge unit from shrinking below 60 percent.
    /// </summary>
    private const float Size = 1.45f, Height = 2, Behind = 2, TargetUnitCagedSize = 2, TargetUnitCagedHeight = 1.5f, SmallestShare = 0.6f, SecondsToShrink = 0.2f;

    /// <summary>
    /// Set only while a body is shrunk and raised, so null tells TakeOff that there is nothing to
    /// undo.
    /// </summary>
    private Transform? _caged;
    /// <summary>
    /// Has a meaning only while _caged is set.
    /// </summary>
    private Vector3 _originalUnitScale;

    protected override SceneObject PutOn(UnitView? unit)
    {
        // Behind whoever is in it: bars before his face would hide him for rounds.
        var behind = Views.GameCamera?.MainCamera is { } camera && camera != null ? camera.Transform.Forward * Behind : default;
        // The cage stands 2 above the unit's position and 2 further along the camera's view.
        // Without a camera the second part is zero.
        var cage = Utils.Effects.Instantiate.InstantiateEffectAt(AbilityArt.Thing("cage", Element, Gesture.Fly), unit!.Position + new Vector3(0, Height, 0) + behind);
        cage.Transform.SetParent(unit.ContainerTransform);
        // What flies points ahead; this stands.
        (cage.Transform.Rotation, cage.Transform.LocalScale) = (Turn.About(Vector3.UnitX, -90), new(Size));
        // A unit without a body still gets its cage, and _caged stays null.
        if (unit.UnitSceneObject is not { } body) return cage;
        (_caged, _originalUnitScale) = (body.Transform, body.Transform.LocalScale);
        // A longest side of 2.5 gives 2 / 2.5 = 0.8, one of 4 gives 0.5 and is held at 0.6, and
        // one of 1 gives 2 and is held at 1, so small units don't grow. The lower bound of 0.01
        // keeps a size of 0, from a body without renderers, out of the division.
        _caged.scaleTo(SecondsToShrink, _originalUnitScale * Math.Clamp(TargetUnitCagedSize / MathF.Max(CalculateUnitSize(body), 0.01f), SmallestShare, 1)).OnBattleTime();
        // Added to the position and later subtracted again, so a move made in between isn't lost.
        _caged.LocalPosition += new Vector3(0, TargetUnitCagedHeight, 0);
        return cage;
    }

    protected override void TakeOff()
    {
        base.TakeOff();
        if (_caged is { } free && free != null)
        {
            // The scale is put back from the stored value, as the share by which it shrank isn't
            // kept.
            free.LocalScale = _originalUnitScale;
            free.LocalPosition -= new Vector3(0, TargetUnitCagedHeight, 0);
        }
        // A second TakeOff would otherwise lower the unit by another 1.5.
        _caged = null;
    }

    /// <summary>Its longest side.</summary>
    private static float CalculateUnitSize(SceneObject body) => body.GetInChildren<Renderer>().Select(part => part.Bounds.Size).Aggregate(0f, static (most, size) => MathF.Max(most, MathF.Max(size.X, MathF.Max(size.Y, size.Z))));

    protected override IEnumerator LoseEffectInternal()
    {
        // The bars burst only when no other such effect keeps the unit caged.
        if (!HasAnotherEffect) this.ShowAt(TargetUnit, "burst", Element);
        return base.LoseEffectInternal();
    }
}

/// <summary>Whoever is in his shell does not look around for attackers.</summary>
[Shows(EffectType.ShelledUp)]
public sealed class ShelledUpEffectVisuals() : PosingEffectVisuals("ShelledUpIdle")
{
    protected override IEnumerator ReceiveEffectInternal()
    {
        // Set at the call, so a hit during the base coroutine already finds the unit unable to
        // turn.
        if (!TargetUnit!.IsNullOrDisposed()) TargetUnit.PreventOnHitRotation = true;
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // Turning is allowed again only with the last effect, and only on a unit that still
        // exists.
        if (!TargetUnit!.IsNullOrDisposed() && !HasAnotherEffect) TargetUnit.PreventOnHitRotation = false;
        return base.LoseEffectInternal();
    }
}

/// <summary>A star that is larger each time it grows.</summary>
[Shows(EffectType.StarPower_Effect)]
public sealed class StarpowerEffectVisuals : StyledEffectVisuals
{
    private const float First = 0.6f, Growth = 0.08f, Largest = 1.3f;

    protected override IEnumerator ReceiveEffectInternal()
    {
        // Starts the count at 1 whatever the stat held before, so the first update makes it 2.
        TargetActor?.SetVisualStat(VisualUnitStat.StarPowerIntensity, 1);
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator UpdateEffectInternal()
    {
        if (TargetActor is not { } bearer) yield break;
        // The stat on the unit is itself the counter, so this class needs no field for the level.
        var power = bearer.GetVisualStat(VisualUnitStat.StarPowerIntensity) + 1;
        bearer.SetVisualStat(VisualUnitStat.StarPowerIntensity, power);
        // The first update gives 0.6 + 0.16 = 0.76. From power 9 on the size stays at 1.3.
        this.ShowThingAt(bearer, "star", Element, Math.Min(Largest, First + Growth * power));
    }
}

[Shows(EffectType.Camouflage_DmgReduction)]
public sealed class CamouflageVisuals : StyledEffectVisuals;
[Shows(EffectType.Electrified_CounterAttack)]
public sealed class ElectrifiedVisuals : StyledEffectVisuals;
[Shows(EffectType.FireRage_ExtraDmg)]
public sealed class FireRageVisuals : StyledEffectVisuals;
[Shows(EffectType.HeroicRage_ExtraDmg)]
public sealed class HeroicRageVisuals : StyledEffectVisuals;
[Shows(EffectType.RighteousFury_SurroundedExtraDamage)]
public sealed class RighteousFuryVisuals : StyledEffectVisuals;

/// <summary>Seen when it hides somebody, and not when he gets it.</summary>
[Shows(EffectType.Whiteout_ExtraBlockChance)]
public sealed class WhiteoutVisuals : StyledEffectVisuals
{
    protected override IEnumerator ReceiveEffectInternal() { yield break; }
    /// <summary>
    /// Calls the base's receive step directly, because the override above does nothing.
    /// </summary>
    protected override IEnumerator ActivateEffectInternal() => base.ReceiveEffectInternal();
}

[Shows(EffectType.Bleeding)]
public sealed class BleedingVisuals : StyledEffectVisuals;
[Shows(EffectType.Taunted_OnlySpecificTargets)]
public sealed class TauntedVisuals : StyledEffectVisuals;
[Shows(EffectType.BattleTinkerer_ExtraDmg)]
public sealed class BattleTinkererEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.Duel_Taunt)]
public sealed class DuelTauntEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.InspiringPresence_ExtraDmg)]
public sealed class InspiringPresenceEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.RoyalFanfare_ExtraDmg)]
public sealed class RoyalFanfareEffectVisuals : StyledEffectVisuals;
