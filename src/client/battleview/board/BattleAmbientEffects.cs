using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>The effects in the air over a board and around it. Some of them end when the battle begins.</summary>
public sealed class BattleAmbientEffects : Behaviour
{
    private ABattleAmbientEffectVisual[] _battleAmbientEffectVisuals = [];
    private IMatchView _matchView = null!;
    private int _quality;

    public void Init(IKalnGameViews gameViews, Effects effects, IMatchView matchView)
    {
        (_battleAmbientEffectVisuals, _matchView, _quality) = (GetInChildren<ABattleAmbientEffectVisual>(inactive: true), matchView, RenderSettings.Quality);
        matchView.RegisterOnMatchStarted(StopNonBattleEffects);
        foreach (var visual in _battleAmbientEffectVisuals) visual.Init(gameViews, effects);
        StartEffects();
    }

    public void StartEffects()
    {
        foreach (var visual in _battleAmbientEffectVisuals)
        {
            if (visual.ActiveAndEnabled && (visual.IsActiveInBattle || !_matchView.HasMatchStarted)) visual.StartEffect();
        }
    }

    public void StopNonBattleEffects()
    {
        foreach (var visual in _battleAmbientEffectVisuals)
        {
            // An effect may have been destroyed along with its board before the match begins.
            if (visual != null && visual.ActiveAndEnabled && !visual.IsActiveInBattle) visual.StopEffect();
        }
    }

    /// <summary>Applies a changed quality setting at once, since players can also change it during a battle.</summary>
    protected override void OnFrame()
    {
        if (_quality == RenderSettings.Quality) return;
        _quality = RenderSettings.Quality;
        foreach (var scenery in _battleAmbientEffectVisuals.OfType<ASceneryVisual>())
        {
            var wasThere = scenery.ActiveAndEnabled;
            scenery.FollowQuality();
            if (!wasThere && scenery.ActiveAndEnabled) scenery.StartEffect();
        }
        foreach (var weather in GetInChildren<ParticlesOverBoard>()) weather.FollowQuality();
    }
}

public abstract class ABattleAmbientEffectVisual : Behaviour
{
    /// <summary>Whether the effect goes on after the match has started.</summary>
    public bool IsActiveInBattle = true;

    protected IKalnGameViews? Views { get; private set; }
    protected Effects Effects { get; private set; } = null!;
    protected AbilityVisualsUtils Utils { get; private set; } = null!;

    public void Init(IKalnGameViews views, Effects effects) => (Views, Effects, Utils) = (views, effects, new(views, null, effects, null, null, null));
    public virtual void StartEffect() { }
    public virtual void StopEffect() { }
}

public struct MinMaxFloat(float min, float max)
{
    public float min = min, max = max;

    public readonly float RandomValue() => Rng.Range(min, max);
}

/// <summary>Something strikes at the board's edge from time to time, and a moment later the ground trembles.</summary>
public sealed class BombardmentAmbientEffectVisuals : ABattleAmbientEffectVisual
{
    public SceneObject BomberPrefab = null!;
    public MinMaxFloat SpawnFrequency;
    public float CameraShakeDelay = 1;
    private bool _isFinished;

    public override void StartEffect()
    {
        _isFinished = false;
        Run(SpawnBombers());
    }

    public override void StopEffect() => _isFinished = true;

    private IEnumerator SpawnBombers()
    {
        yield return null;
        while (!_isFinished)
        {
            Run(SpawnBomber());
            yield return new WaitSeconds(SpawnFrequency.RandomValue());
        }
    }

    private IEnumerator SpawnBomber()
    {
        var edge = Utils.Board.Geometry.GetRandomPointOnBoardEdge();
        Utils.Effects.Instantiate.InstantiateEffectAt(BomberPrefab, edge, Turn.Towards(edge - Views!.GetBoardWorldPoint(new(0.5f))));
        yield return new WaitSeconds(CameraShakeDelay);
        Utils.Effects.Camera.PlayMinorCameraShake();
    }
}

/// <summary>Particles that play all the time. When the effect stops, one kind dies out after the other.</summary>
public sealed class PlayParticlesAmbientEffectVisuals : ABattleAmbientEffectVisual
{
    public List<ParticleSystem> ParticleSystems = [];

    public override void StartEffect()
    {
        foreach (var particles in ParticleSystems) particles.SceneObject.SetActive(true);
    }

    public override void StopEffect() => Run(StopOneByOne());

    private IEnumerator StopOneByOne()
    {
        foreach (var particles in ParticleSystems)
        {
            particles.Loop = false;
            yield return new WaitSeconds(particles.Duration);
        }
    }
}
