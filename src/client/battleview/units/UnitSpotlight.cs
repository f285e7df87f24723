/*
 * Plays its particles at a position and returns itself to the pool after a fixed time. Each call
 * of Show restarts that time.
 */
using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>A flash of light that draws the player's attention to a unit.</summary>
public sealed class UnitSpotlight : PoolableWidget
{
    public ParticleSystem[] ParticleSystems = [];

    /// <summary>In seconds.</summary>
    public float TimeToWaitBeforeReturningToPool = 2;
    private Routine? _return;

    protected override void OnCreated() => ParticleSystems = GetInChildren<ParticleSystem>(inactive: true);

    public void Show(Vector3 position)
    {
        Transform.Position = position;
        // Without this, an earlier wait would end the new flash too soon. With 2 seconds, calls at
        // 0 and 1.5 lead to a return at 3.5, not at 2.
        Stop(_return);
        foreach (var particles in ParticleSystems) particles.Play();
        _return = Run(ReturnLater());
    }

    public override void ResetWidget(SceneObject template)
    {
        foreach (var particles in ParticleSystems) particles.Stop();
        Stop(_return);
    }

    private IEnumerator ReturnLater()
    {
        yield return new WaitSeconds(TimeToWaitBeforeReturningToPool);
        ReturnToPool();
    }
}
