using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What strikes from near

/// <summary>Over the heads of all who stand on the way.</summary>
[Shows(ActiveAbilityType.SlashingDive)]
public sealed class SlashingDiveVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Pass(3);
}

/// <summary>One attack after the other, and the blades never stand still.</summary>
[Shows(ActiveAbilityType.StormOfFlensingBlades)]
public sealed class StormOfFlensingBladesVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Storm(0.4f);
}

/// <summary>Whoever comes running strikes one, all others strike everybody around.</summary>
[Shows(ActiveAbilityType.TacticalPrecision)]
public sealed class TacticalPrecisionVisuals : StyledAbilityVisuals
{
    [FromView] public float ArcTime = 0.3f;
    private bool IsCharging => Utils.Stream.Info.GetBoolean(TagKey.Is_Charging);
    protected override IEnumerator Show() => IsCharging ? Blow(Gesture.Fall) : Sweep(ArcTime);
}

/// <summary>The victim flies off, and the caster takes its place.</summary>
[Shows(ActiveAbilityType.ThunderousAssault)]
public sealed class ThunderousAssaultVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Toss();
    }
}

/// <summary>Three times at everybody, and once more with all that is left.</summary>
[Shows(ActiveAbilityType.UnparalleledFerocity)]
public sealed class UnparalleledFerocityVisuals : StyledAbilityVisuals
{
    private const int Strikes = 3;
    private const float Pause = 0.16f;

    protected override IEnumerator Show()
    {
        var (targets, claws) = (HitTargets.Where(IsLeft).ToList(), AbilityArt.Effect("slash", Element, 1.1f));
        var blows = Utils.Stream.Messages.GetMessagesByEntity(targets);
        if (targets.Count > 0) yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(PlaceOf(targets[0])));
        for (var i = 0; i < Strikes; i++)
        {
            Utils.Effects.Camera.PlayMinorCameraShake();
            Utils.Effects.Instantiate.InstantiateSingleEffectPerEntity(claws, blows);
            ShowRemainingStatChanges(targets);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
        Utils.Effects.Instantiate.InstantiateEffectsPerEntity(claws, blows);
        TargetsHit.AddRange(targets);
    }
}

/// <summary>Nobody on the way stops it.</summary>
[Shows(ActiveAbilityType.UnstoppableMomentumReworked)]
public sealed class UnstoppableMomentumReworkedVisuals() : StyledAbilityVisuals(Move.Rampage)
{
    protected override bool RunsFirst => true;
}

/// <summary>Two who stand near are struck at once.</summary>
[Shows(ActiveAbilityType.PellenorSplendora)]
public sealed class PellenorSplendoraVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Close);
}

[Shows(ActiveAbilityType.MurderousSwing)]
public sealed class MurderousSwingVisuals : StyledAbilityVisuals
{
    [FromView] public float arcTime = 0.35f;
    protected override IEnumerator Show() => Sweep(arcTime);
}

/// <summary>A bite that drives back all around, and a snake stays.</summary>
[Shows(ActiveAbilityType.CobraPush)]
public sealed class CobraPushVisuals : StyledAbilityVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.IgnoreHitTiles);

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        yield return Summon();
    }
}

[Shows(ActiveAbilityType.CrushingToss)]
public sealed class CrushingTossVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Toss();
}

[Shows(ActiveAbilityType.DanceOfDaggers)]
public sealed class DanceOfDaggersVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Round);
}

/// <summary>The last blow of a life: his body falls where he stood, and a ghost goes on.</summary>
[Shows(ActiveAbilityType.ForHonor)]
public sealed class ForHonorVisuals : StyledAbilityVisuals
{
    private const float Beside = 1.1f, DeathTime = 1.2f, FadeTime = 0.3f;

    protected override IEnumerator Show()
    {
        var body = Caster!.IsNullOrDisposed() ? null : Utils.Actions.Spawn.SpawnTemporaryIdenticalUnit(Caster, GetInitialTarget());
        if (body != null)
        {
            body.Transform.Position += Vector3.Transform(new(Beside, 0, 0), BattleShape.ToPlayer);
            body.StartAttack(startTimeline: false, isImpostor: true);
        }
        yield return Blow(Gesture.Fall);
        yield return Summon(Arrival.Growing);
        yield return Suffer();
        if (body != null) Utils.Flow.Wait.StartManagedCoroutine(Fall(body));
        if (Caster!.IsNullOrDisposed() || Caster.IsDead()) yield break;
        ShowAt(Caster, "warp");
        Caster.PooledView!.ReplaceMaterialOnMesh(Materials.Ghost, keepsSide: true);
    }

    private IEnumerator Fall(PlaceholderUnitView body)
    {
        Utils.Actions.Animate.SetAnimatorTrigger(body, "Death");
        yield return Utils.Flow.Wait.WaitForSeconds(DeathTime);
        body.PooledView.GetFadeEffect()?.FadeOut(FadeTime);
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
        body.Dispose();
    }
}

/// <summary>Down on the victim and up again; somebody stays there.</summary>
[Shows(ActiveAbilityType.DiveBombing)]
public sealed class DiveBombingVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Dive();
        yield return Summon(Arrival.FromSky);
    }
}

/// <summary>A bird of prey leads its master over the line.</summary>
[Shows(ActiveAbilityType.Brem_StoopingFalcon)]
public sealed class StoopingFalconVisuals : FalconryVisuals
{
    protected override IEnumerator Show()
    {
        if (Way is var way && way != default) yield return TakeOff(Caster.Position + way * 2 + new Vector3(0, 5.5f, 0), way, this.Closeness);
        yield return Pass(2, follows: true);
    }
}

/// <summary>Rides the victim down, and stands where it stood.</summary>
[Shows(ActiveAbilityType.NobleCharge)]
public sealed class NobleChargeVisuals : StyledAbilityVisuals
{
    private const float GivesWayTime = 0.18f;

    protected override bool RunsFirst => true;

    protected override IEnumerator Show()
    {
        yield return Run(rams: true);
        // Whoever gives way has done so when his loss is told, or it would stand over the rider.
        Push();
        yield return Utils.Flow.Wait.WaitForSeconds(GivesWayTime);
        yield return Blow(Gesture.Lie);
    }
}

[Shows(ActiveAbilityType.TournamentCharge)]
public sealed class TournamentChargeVisuals() : StyledAbilityVisuals(Move.Rampage)
{
    protected override bool RunsFirst => true;
}

[Shows(ActiveAbilityType.PinDown)]
public sealed class PinDownVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

[Shows(ActiveAbilityType.ProvokingSnap)]
public sealed class ProvokingSnapVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        yield return Curse();
    }
}

/// <summary>The blow turns the striker to stone.</summary>
[Shows(ActiveAbilityType.RockForm)]
public sealed class RockformVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Fall);
        this.ShowThingAt(Caster, "stoneman", Element);
        yield return Bless();
    }
}

/// <summary>From below.</summary>
[Shows(ActiveAbilityType.WormAttack)]
public sealed class WormAttackVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) ShowAt(PlaceOf(HitTargets[0]), "dust", 1.6f);
        yield return Blow(Gesture.Close);
    }
}

/// <summary>An attack with the tongue.</summary>
[Shows(ActiveAbilityType.NormalAttack, ActiveAbilityType.Brem_NormalAttack, Unit = Eater)]
public sealed class PewPewAttackVisuals : SpecialNormalAttackVisuals
{
    private const string Eater = "umbraElstan";

    protected override Element? Own => Looks.OfUnit(Eater).Strikes?.Element;
    protected override string Thing => Looks.OfUnit(Eater).Strikes?.Thing ?? "";
    protected override void ShowMark() => Shine(Caster.GetPivotPoint(UnitViewPivotPoint.Head).Position, PlaceOf(HitTargets[0]), 1.3f);
}

[Shows(ActiveAbilityType.DevourAttack)]
public sealed class DevourAttackVisuals : BlowAbilityVisuals;

/// <summary>Dazzles everybody who stands near.</summary>
[Shows(ActiveAbilityType.RurevaVoDazazer)]
public sealed class RurevaVoDazazerVisuals : PulseAbilityVisuals;

/// <summary>It turns to each of them, and strikes anew.</summary>
[Shows(ActiveAbilityType.RazorClaws)]
public sealed class RazorClawsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var isFirst = true;
        foreach (var unit in HitTargets.Where(IsLeft).GroupBy(PlaceOf).ToArray())
        {
            if (!isFirst && !Caster!.IsNullOrDisposed())
            {
                yield return Utils.Flow.Wait.WaitForCasterAbilityAnimationToFinish();
                yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(unit.Key);
                yield return LetGo();
            }
            isFirst = false;
            yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(unit.Key));
            Crash(unit.Key, 0.85f);
            foreach (var target in unit) Strike(target, "slash");
        }
    }
}
