using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// What a battle itself does to those who fight in it: nobody casts it

[Shows(TriggeredAbilityType.EnvAllyAndEnemyNpcs)]
public sealed class EnvAllyAndEnemyNpcsVisuals() : SummoningVisuals(Arrival.FromSide);

/// <summary>They come at the very beginning, and wait until a screen that covers the battle is gone.</summary>
[Shows(TriggeredAbilityType.EnvFactionSummons)]
public sealed class EnvFactionSummonsVisuals() : SummoningVisuals(Arrival.FromSide)
{
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitWhileBattleObscured();
        yield return base.Show();
    }
}

[Shows(TriggeredAbilityType.EnvDovozSmash)]
public sealed class EnvDovozSmashVisuals() : SummoningVisuals(Arrival.FromFar);
[Shows(TriggeredAbilityType.EnvReinforcementShield)]
public sealed class EnvReinforcementShieldVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        AddShield();
        return base.Show();
    }
}

/// <summary>Shell by shell.</summary>
[Shows(TriggeredAbilityType.EnvArtillerySupport)]
public sealed class EnvArtillerySupportVisuals : StyledPassiveVisuals
{
    private const float StaggerDelay = 0.2f;
    protected override bool Shakes => true;
    protected override IEnumerator Show() => Bombard(StaggerDelay);
}

/// <summary>The board itself is shelled until the battle is over, also where nobody stands.</summary>
[Shows(TriggeredAbilityType.EnvEndBombardment), Shows(EffectType.EnvEndBombardment)]
public sealed class EnvEndBombardmentVisuals : StyledPassiveVisuals
{
    private const float TimeBetweenExplosions = 0.07f;
    protected override bool Shakes => true;
    protected override IEnumerator Show() => Bombard(TimeBetweenExplosions);
}

/// <summary>A craft crosses the board and fires at all below.</summary>
[Shows(TriggeredAbilityType.EnvValkyrieStrike), Shows(EffectType.EnvValkyrieStrike)]
public sealed class EnvValkyrieStrikeVisuals : StyledPassiveVisuals
{
    protected override bool Shakes => true;
    protected override IEnumerator Show() => Flyby();
}

/// <summary>Tracers from both sides of the board cross over everybody's head, and rain down.</summary>
[Shows(TriggeredAbilityType.EnvFlakFire)]
public sealed class EnvFlakFireVisuals : StyledPassiveVisuals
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

[Shows(TriggeredAbilityType.EnvAmbushResurrect)]
public sealed class EnvAmbushResurrectVisuals : RevivingVisuals;
[Shows(TriggeredAbilityType.EnvCapturePointShield)]
public sealed class EnvCapturePointShieldVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.EnvHeraldsOfDoom)]
public sealed class EnvHeraldsOfDoomVisuals : SummoningFromGroundVisuals;
[Shows(TriggeredAbilityType.EnvStartProtection)]
public sealed class EnvStartProtectionVisuals : StyledPassiveVisuals;
[Shows(TriggeredAbilityType.EnvThinVeil)]
public sealed class EnvThinVeilVisuals : SummoningFromGroundVisuals;
