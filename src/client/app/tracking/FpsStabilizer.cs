using Engine;
using KalnMeta;

namespace KalnClient;

public interface IQualitySettingsProvider
{
    /// <summary>Lowers the quality of graphics. Returns whether this was still possible.</summary>
    bool ReduceQuality();
}

/// <summary>Lowers the quality on devices that have been slow for a while, in the menus or in a battle.</summary>
public sealed class FpsStabilizer
{
    private const int ReducedQuality = 1;

    /// <summary>Lower rates are ignored, because they mean that the game stood still or was invisible.</summary>
    private const float ExcludedFps = 3;
    private const float FpsMeasurePeriod = 0.5f;

    private static FpsStabilizer? _singletonInstance;

    private ITracking? _tracking;
    private IQualitySettingsProvider? _qualitySettingsProvider;
    private IScreenVisibilityManager? _screenVisibilityManager;
    private int _lowFpsThreshold, _minSamples, _numSamples, _accumSamples, _fpsAccumulator;
    private float _fpsNextPeriod;
    private bool _disabled = true;

    public static FpsStabilizer GetSingleton() => _singletonInstance ??= new();

    /// <param name="minSamples">The number of half seconds that are evaluated together.</param>
    public void Init(int lowFpsThreshold, int minSamples, ITracking tracking, IQualitySettingsProvider qualitySettingsProvider) =>
        (_lowFpsThreshold, _minSamples, _tracking, _qualitySettingsProvider, _disabled) = (lowFpsThreshold, minSamples, tracking, qualitySettingsProvider, true);

    public void RegisterView(IScreenVisibilityManager screenVisibilityManager) => _screenVisibilityManager = screenVisibilityManager;

    public void Enable()
    {
        (_disabled, _numSamples, _accumSamples) = (false, 0, 0);
        Wait();
    }

    public void Disable() => _disabled = true;

    /// <summary>Replaces <see cref="StartFrame"/> while the device is slow for a good reason. It drops the present half second, which would look slow if it was incomplete.</summary>
    public void Wait() => (_fpsAccumulator, _fpsNextPeriod) = (0, Clock.RealNow + FpsMeasurePeriod);

    /// <summary>Has to be called once a frame.</summary>
    public void StartFrame()
    {
        if (_disabled) return;
        _fpsAccumulator++;
        if (Clock.RealNow > _fpsNextPeriod)
        {
            var fps = (int)(_fpsAccumulator / FpsMeasurePeriod);
            _fpsAccumulator = 0;
            _fpsNextPeriod += FpsMeasurePeriod;
            if (fps > ExcludedFps) (_numSamples, _accumSamples) = (_numSamples + 1, _accumSamples + fps);
        }
        if (_numSamples < _minSamples) return;
        var average = _accumSamples / _numSamples;
        (_numSamples, _accumSamples) = (0, 0);
        if (average >= _lowFpsThreshold) return;
        _disabled = true;
        if (_qualitySettingsProvider?.ReduceQuality() == true) _tracking?.QualityChange(_screenVisibilityManager?.GetLastScreenRendered() ?? "", average, ReducedQuality);
    }
}
