using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// What somebody gets or loses: the thing tells from whom. What stays to be seen is told by the signs of its state

[Shows(EffectType.BattleTinkerer_ExtraDmg)]
public sealed class BattleTinkererEffectVisuals() : StyledEffectVisuals(Element.Energy, "hammer");
[Shows(EffectType.Bleeding)]
public sealed class BleedingVisuals() : StyledEffectVisuals(Element.Blood, "claw");
[Shows(EffectType.Camouflage_DmgReduction)]
public sealed class CamouflageVisuals() : StyledEffectVisuals(Element.Nature, "leaf");
[Shows(EffectType.Duel_Taunt)]
public sealed class DuelTauntEffectVisuals() : StyledEffectVisuals(Element.Steel, "sword");
[Shows(EffectType.Electrified_CounterAttack)]
public sealed class ElectrifiedVisuals() : StyledEffectVisuals(Element.Energy, "bolt");
[Shows(EffectType.FireRage_ExtraDmg)]
public sealed class FireRageVisuals() : StyledEffectVisuals(Element.Fire, "flame");
[Shows(EffectType.GuardAttack)]
public sealed class GuardVisuals() : PosingEffectVisuals(Element.Holy, "sentry", "GuardPosition");
[Shows(EffectType.HawkEye_ExtraRange)]
public sealed class HawkEyeVisuals() : StyledEffectVisuals(Element.Holy, "falcon");
[Shows(EffectType.HeroicRage_ExtraDmg)]
public sealed class HeroicRageVisuals() : StyledEffectVisuals(Element.Blood, "fist");
[Shows(EffectType.KanOpener_ReduceArmor)]
public sealed class KanOpenerEffectVisuals() : StyledEffectVisuals(Element.Steel, "saw");
[Shows(EffectType.InspiringPresence_ExtraDmg)]
public sealed class InspiringPresenceEffectVisuals() : StyledEffectVisuals(Element.Holy, "banner");
[Shows(EffectType.RighteousFury_SurroundedExtraDamage)]
public sealed class RighteousFuryVisuals() : StyledEffectVisuals(Element.Holy, "sword");
[Shows(EffectType.RoyalFanfare_ExtraDmg)]
public sealed class RoyalFanfareEffectVisuals() : StyledEffectVisuals(Element.Holy, "horn");
[Shows(EffectType.Taunted_OnlySpecificTargets)]
public sealed class TauntedVisuals() : StyledEffectVisuals(Element.Fire, "shield");
[Shows(EffectType.WarConstruct_CounterAttack)]
public sealed class WarConstruct_CounterAttackEffectVisuals() : PosingEffectVisuals(Element.Steel, "gear", "OverwatchPosition");
[Shows(EffectType.Whiteout_ExtraBlockChance)]
public sealed class WhiteoutVisuals() : StyledEffectVisuals(Element.Cold, "snow");

/// <summary>Whoever has prepared an attack stands ready until it comes, or cannot come any more.</summary>
[Shows(
    EffectType.PrecisionShot_Aim, EffectType.SeekerMissileFrequencyLock_Aiming,
    EffectType.TheLantern_PendingAttack, EffectType.NeedsMorePokka_PendingAttack, EffectType.HereWeCome_PendingAttack, EffectType.OverwhelmingWrath_PendingAttack, EffectType.SolarAtomizer_PendingAttack,
    EffectType.TheWailingDoomStrikes_PendingAttack, EffectType.TheWailingDoomSweeps_PendingAttack, EffectType.TheWrathOfUlveshUnleashed_PendingAttack)]
public sealed class PendingAttackVisuals() : PosingEffectVisuals(Element.Steel, null, "")
{
    protected override string Pose => EffectType switch
    {
        EffectType.PrecisionShot_Aim or EffectType.SeekerMissileFrequencyLock_Aiming => "Aiming",
        EffectType.TheWailingDoomStrikes_PendingAttack => "Strikes", EffectType.TheWailingDoomSweeps_PendingAttack => "Sweeps", EffectType.TheWrathOfUlveshUnleashed_PendingAttack => "Unleashed",
        EffectType.HereWeCome_PendingAttack or EffectType.SolarAtomizer_PendingAttack => "ChargeIdle", EffectType.OverwhelmingWrath_PendingAttack => "AbilityIdle", _ => "LoadingIdle",
    };
}

/// <summary>A line holds the two together. The bond ends with one of them.</summary>
public sealed class IceElementalBondVisuals() : PosingEffectVisuals(Element.Cold, "chain", "SummonStart")
{
    private PersistentLineRenderer? _line;

    protected override IEnumerator ReceiveEffectInternal()
    {
        yield return base.ReceiveEffectInternal();
        ShowBond();
        if (_line == null && !TargetUnit!.IsNullOrDisposed() && Utils.Stream.Info.GetUnit(Step, TagKey.BondEffect_BondedId) is { IsDisposed: false } other)
            _line = Utils.Effects.Instantiate.ShowLineRendererBetween(TargetUnit, other, AbilityArt.Line(Element));
    }

    protected override IEnumerator LoseEffectInternal()
    {
        RemoveLine();
        return base.LoseEffectInternal();
    }

    protected override void OnDestroyed() => RemoveLine();

    private void RemoveLine()
    {
        if (_line != null) Destroy(_line.SceneObject);
        _line = null;
    }
}

/// <summary>A block that hurts whoever struck.</summary>
[Shows(EffectType.AnvilShield_AdditionalBlock)]
public sealed class AnvilShieldEffectVisual() : StyledEffectVisuals(Element.Cold, "shield")
{
    private UnitView? _watched;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (_watched == null && TargetUnit != null) (_watched = TargetUnit).OnBlockAnimationPlay += OnBlock;
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (_watched != null && !HasAnotherEffect)
        {
            _watched.OnBlockAnimationPlay -= OnBlock;
            _watched = null;
        }
        return base.LoseEffectInternal();
    }

    private void OnBlock(Vector3? from, UnitView attacker)
    {
        this.ShowAt(TargetUnit, "ward", Element, 0.8f);
        if (attacker.IsNullOrDisposed()) return;
        attacker.PlayOnlyHitAnimation();
        this.ShowAt(attacker, "slash", Element, 0.7f);
    }
}

/// <summary>A double: violet light lies over it, and smoke is about it, as long as it lives.</summary>
[Shows(EffectType.Clone_Child)]
public sealed class TreasonOfZavrith_CloneChild_EffectVisuals() : WearingEffectVisuals(Element.Psychic, "mask")
{
    private readonly List<(Renderer Body, Material Light)> _lit = [];

    protected override SceneObject? PutOn(UnitView? unit)
    {
        foreach (var body in unit!.PooledView.SkinnedMeshRenderers)
            if (body.SharedMaterial != null) _lit.Add((body, Utils.Effects.AddNewMaterialToRenderer(body, Materials.Spirit(Element))));
        return Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("shadow", Element, 0.7f), unit, UnitViewPivotPoint.Base);
    }

    protected override void TakeOff()
    {
        base.TakeOff();
        foreach (var (body, light) in _lit)
            if (body != null) body.SharedMaterials = [.. body.SharedMaterials.Where(material => material != light)];
        _lit.Clear();
    }
}

/// <summary>Bars around the body until they break.</summary>
[Shows(EffectType.GlimbrassCage_Effect)]
public sealed class GlimbrassCageEffectVisuals() : WearingEffectVisuals(Element.Holy, "")
{
    private const float Size = 1.45f, Height = 2, Behind = 2;

    protected override SceneObject PutOn(UnitView? unit)
    {
        // Behind whoever is in it: bars before his face would hide him for rounds.
        var behind = Views.GameCamera?.MainCamera is { } camera && camera != null ? camera.Transform.Forward * Behind : default;
        var cage = Utils.Effects.Instantiate.InstantiateEffectAt(AbilityArt.Thing("cage", Element, Gesture.Fly), unit!.Position + new Vector3(0, Height, 0) + behind);
        cage.Transform.SetParent(unit.ContainerTransform);
        // What flies points ahead; this stands.
        (cage.Transform.Rotation, cage.Transform.LocalScale) = (Turn.About(Vector3.UnitX, -90), new(Size));
        return cage;
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (!HasAnotherEffect) this.ShowAt(TargetUnit, "burst", Element);
        return base.LoseEffectInternal();
    }
}

/// <summary>Whoever is in his shell does not look around for attackers.</summary>
[Shows(EffectType.ShelledUp)]
public sealed class ShelledUpEffectVisuals() : PosingEffectVisuals(Element.Plasma, "shield", "ShelledUpIdle")
{
    protected override IEnumerator ReceiveEffectInternal()
    {
        if (!TargetUnit!.IsNullOrDisposed()) TargetUnit.PreventOnHitRotation = true;
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (!TargetUnit!.IsNullOrDisposed() && !HasAnotherEffect) TargetUnit.PreventOnHitRotation = false;
        return base.LoseEffectInternal();
    }
}

/// <summary>A star that is larger each time it grows.</summary>
[Shows(EffectType.StarPower_Effect)]
public sealed class StarpowerEffectVisuals() : StyledEffectVisuals(Element.Holy, "star")
{
    private const float First = 0.6f, Growth = 0.08f, Largest = 1.3f;

    protected override IEnumerator ReceiveEffectInternal()
    {
        TargetActor?.SetVisualStat(VisualUnitStat.StarPowerIntensity, 1);
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator UpdateEffectInternal()
    {
        if (TargetActor is not { } bearer) yield break;
        var power = bearer.GetVisualStat(VisualUnitStat.StarPowerIntensity) + 1;
        bearer.SetVisualStat(VisualUnitStat.StarPowerIntensity, power);
        this.ShowThingAt(bearer, "star", Element, Math.Min(Largest, First + Growth * power));
    }
}
