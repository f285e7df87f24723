using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>How fast the game goes. Fixed steps come as often as before, so that a fast game is no heavier.</summary>
public static class TimeScaler
{
    private const float BaseFixedTimeStepTime = 1 / 60f;

    public static void SetTimeScale(float timeScale)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.General, "TimeScaler: SetTimeScale to {0}", timeScale);
        (Clock.Scale, Clock.FixedStep) = (timeScale, BaseFixedTimeStepTime * timeScale);
    }
}
