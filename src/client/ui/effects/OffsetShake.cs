using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Shakes its object sideways and in depth around its original place.</summary>
public sealed class OffsetShake : Behaviour
{
    public float MinOffsetX, MaxOffsetX, MinOffsetZ, MaxOffsetZ;

    /// <summary>The strength of the shaking by seconds. When the curve ends at 0 the object comes to rest.</summary>
    public Curve ItensityByTimeCurve = new((0, 1), (0.5f, 0));

    /// <summary>Movements a second. With 0 or less the object moves in every frame.</summary>
    public int Fps = 30;

    private Vector3 _initialPosition;
    private Routine? _shakeCoroutine;

    public void StartShake() => StartShake(ItensityByTimeCurve);

    public void StartShake(Curve itensityByTimeCurve)
    {
        StopShake();
        _shakeCoroutine = Run(StartShakeCoroutine(itensityByTimeCurve));
    }

    public void StopShake()
    {
        if (_shakeCoroutine == null) return;
        Stop(_shakeCoroutine);
        _shakeCoroutine = null;
        Transform.Position = _initialPosition;
    }

    public IEnumerator StartShakeCoroutine(Curve itensityByTimeCurve)
    {
        for (var elapsed = 0f; ;)
        {
            var strength = itensityByTimeCurve.At(elapsed);
            Transform.Position = _initialPosition + new Vector3(Rng.Range(MinOffsetX, MaxOffsetX), 0, Rng.Range(MinOffsetZ, MaxOffsetZ)) * strength;
            var since = Clock.Now;
            yield return Fps > 0 ? new WaitSeconds(1f / Fps) : null;
            elapsed += Clock.Now - since;
        }
    }

    protected override void OnCreated() => _initialPosition = Transform.Position;
}
