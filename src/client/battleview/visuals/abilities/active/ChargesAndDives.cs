using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What strikes from near

/// <summary>Over the heads of all who stand on the way.</summary>
public sealed class SlashingDiveVisuals() : StyledAbilityVisuals(Element.Psychic, "claw")
{
    protected override IEnumerator Show() => Pass(3);
}

/// <summary>One attack after the other, and the blades never stand still.</summary>
public sealed class StormOfFlensingBladesVisuals() : StyledAbilityVisuals(Element.Steel, "saw")
{
    protected override IEnumerator Show() => Storm(0.4f);
}

/// <summary>Whoever comes running strikes one, all others strike everybody around.</summary>
public sealed class TacticalPrecisionVisuals() : StyledAbilityVisuals(Element.Energy, "spear")
{
    [FromView] public float ArcTime = 0.3f;
    private bool IsCharging => Utils.Stream.Info.GetBoolean(TagKey.Is_Charging);
    protected override IEnumerator Show() => IsCharging ? Blow(Gesture.Fall) : Sweep(ArcTime);
}

/// <summary>The victim flies off, and the caster takes its place.</summary>
public sealed class ThunderousAssaultVisuals() : StyledAbilityVisuals(Element.Energy, "hammer")
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Toss();
    }
}

/// <summary>Three times at everybody, and once more with all that is left.</summary>
public sealed class UnparalleledFerocityVisuals() : StyledAbilityVisuals(Element.Fire, "claw")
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
public sealed class UnstoppableMomentumReworkedVisuals() : StyledAbilityVisuals(Element.Fire, "ram", Move.Rampage)
{
    protected override bool RunsFirst => true;
}

/// <summary>Two who stand near are struck at once.</summary>
public sealed class PellenorSplendoraVisuals() : StyledAbilityVisuals(Element.Holy, "sun")
{
    protected override IEnumerator Show() => Blow(Gesture.Close);
}

public sealed class MurderousSwingVisuals() : StyledAbilityVisuals(Element.Blood, "sword")
{
    [FromView] public float arcTime = 0.35f;
    protected override IEnumerator Show() => Sweep(arcTime);
}

/// <summary>A bite that drives back all around, and a snake stays.</summary>
public sealed class CobraPushVisuals() : StyledAbilityVisuals(Element.Toxic, "jaw")
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.IgnoreHitTiles);

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        yield return Summon();
    }
}

public sealed class CrushingTossVisuals() : StyledAbilityVisuals(Element.Steel, "fist")
{
    protected override IEnumerator Show() => Toss();
}

public sealed class DanceOfDaggersVisuals() : StyledAbilityVisuals(Element.Blood, "dagger")
{
    protected override IEnumerator Show() => Blow(Gesture.Round);
}

public sealed class DevourAttackVisuals() : StyledAbilityVisuals(Element.Blood, "jaw", Move.Blow);

/// <summary>The last blow of a life: his body falls where he stood, and a ghost goes on.</summary>
public sealed class ForHonorVisuals() : StyledAbilityVisuals(Element.Plasma, "sword")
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

/// <summary>Dazzles everybody who stands near.</summary>
public sealed class RurevaVoDazazerVisuals() : StyledAbilityVisuals(Element.Psychic, "star", Move.Pulse);

/// <summary>Down on the victim and up again; somebody stays there.</summary>
public sealed class DiveBombingVisuals() : StyledAbilityVisuals(Element.Steel, "wings")
{
    protected override IEnumerator Show()
    {
        yield return Dive();
        yield return Summon(Arrival.FromSky);
    }
}

/// <summary>A bird of prey leads its master over the line.</summary>
[Shows(ActiveAbilityType.Brem_StoopingFalcon)]
public sealed class StoopingFalconVisuals() : FalconryVisuals(Element.Cold)
{
    protected override IEnumerator Show()
    {
        if (Way is var way && way != default) yield return TakeOff(Caster.Position + way * 2 + new Vector3(0, 5.5f, 0), way, this.Closeness);
        yield return Pass(2, follows: true);
    }
}

/// <summary>Rides the victim down, and stands where it stood.</summary>
public sealed class NobleChargeVisuals() : StyledAbilityVisuals(Element.Holy, "horse")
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

public sealed class TournamentChargeVisuals() : StyledAbilityVisuals(Element.Plasma, "spear", Move.Rampage)
{
    protected override bool RunsFirst => true;
}

public sealed class PinDownVisuals() : StyledAbilityVisuals(Element.Steel, "spear")
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

public sealed class ProvokingSnapVisuals() : StyledAbilityVisuals(Element.Plasma, "jaw")
{
    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        yield return Curse();
    }
}

public sealed class RazorClawsVisuals() : StyledAbilityVisuals(Element.Fire, "claw", Move.Blow);

/// <summary>The blow turns the striker to stone.</summary>
[Shows(ActiveAbilityType.RockForm)]
public sealed class RockformVisuals() : StyledAbilityVisuals(Element.Nature, "fist")
{
    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Fall);
        this.ShowThingAt(Caster, "stoneman", Element);
        yield return Bless();
    }
}

/// <summary>From below.</summary>
public sealed class WormAttackVisuals() : StyledAbilityVisuals(Element.Nature, "jaw")
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) ShowAt(PlaceOf(HitTargets[0]), "dust", 1.6f);
        yield return Blow(Gesture.Close);
    }
}

/// <summary>An attack with the tongue.</summary>
[Shows(ActiveAbilityType.NormalAttack, ActiveAbilityType.Brem_NormalAttack, Unit = "umbraElstan")]
public sealed class PewPewAttackVisuals : SpecialNormalAttackVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "tendril";
    protected override void ShowMark() => Shine(Caster.GetPivotPoint(UnitViewPivotPoint.Head).Position, PlaceOf(HitTargets[0]), 1.3f);
}
