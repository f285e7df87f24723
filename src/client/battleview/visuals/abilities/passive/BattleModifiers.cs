using System.Collections;
using Art;
using Engine;

namespace KalnClient;

// What a battle itself does to those who fight in it: nobody casts it

public sealed class EnvAllyAndEnemyNpcsVisuals() : SummoningVisuals(Element.Steel, "banner", Arrival.FromSide);

/// <summary>They come at the very beginning, and wait until a screen that covers the battle is gone.</summary>
public sealed class EnvFactionSummonsVisuals() : SummoningVisuals(Element.Holy, "horn", Arrival.FromSide)
{
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitWhileBattleObscured();
        yield return base.Show();
    }
}

public sealed class EnvGarrisonVisuals() : SummoningVisuals(Element.Steel, "castle", Arrival.OnFoot);
public sealed class EnvDovozSmashVisuals() : SummoningVisuals(Element.Nature, "fist", Arrival.FromFar);
public sealed class EnvThinVeilVisuals() : SummoningVisuals(Element.Psychic, "eye");
public sealed class EnvAmbushResurrectVisuals() : RevivingVisuals(Element.Toxic, "skull");
public sealed class EnvHeraldsOfDoomVisuals() : SummoningVisuals(Element.Psychic, "skull");
public sealed class EnvReinforcementShieldVisuals() : StyledPassiveVisuals(Element.Plasma, "shield")
{
    protected override IEnumerator Show()
    {
        AddShield();
        return base.Show();
    }
}

public sealed class EnvCapturePointShieldVisuals() : StyledPassiveVisuals(Element.Energy, "shield");
public sealed class EnvStartProtectionVisuals() : StyledPassiveVisuals(Element.Holy, "shield");

/// <summary>Shell by shell.</summary>
public sealed class EnvArtillerySupportVisuals() : StyledPassiveVisuals(Element.Steel, "shell")
{
    private const float StaggerDelay = 0.2f;
    protected override bool Shakes => true;
    protected override IEnumerator Show() => Bombard(StaggerDelay);
}

/// <summary>The board itself is shelled until the battle is over, also where nobody stands.</summary>
public sealed class EnvEndBombardmentVisuals() : StyledPassiveVisuals(Element.Fire, "shell")
{
    private const float TimeBetweenExplosions = 0.07f;
    protected override bool Shakes => true;
    protected override IEnumerator Show() => Bombard(TimeBetweenExplosions);
}

/// <summary>A craft crosses the board and fires at all below.</summary>
public sealed class EnvValkyrieStrikeVisuals() : StyledPassiveVisuals(Element.Fire, "ship")
{
    protected override bool Shakes => true;
    protected override IEnumerator Show() => Flyby();
}

/// <summary>Tracers from both sides of the board cross over everybody's head, and rain down.</summary>
public sealed class EnvFlakFireVisuals() : StyledPassiveVisuals(Element.Fire, "dart")
{
    private const int NumberOfProjectiles = 14;
    private const float FlakFireRate = 0.05f, Far = 16, Up = 9;

    protected override IEnumerator Show()
    {
        if (HitTargets.Count == 0) yield break;
        var middle = GetHitTargetsCenter();
        for (var i = 0; i < NumberOfProjectiles; i++)
        {
            Vector3 across = new(i % 2 == 0 ? Far : -Far, 0, Rng.Range(-6f, 6f));
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element, Thing), middle + across, middle - across * 0.6f + new Vector3(0, Up, 0));
            yield return Utils.Flow.Wait.WaitForSeconds(FlakFireRate);
        }
        yield return Bombard(FlakFireRate);
    }
}
