using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Sets the speed of the game. The number of fixed steps doesn't change, so a fast game needs no more time for them.</summary>
public static class TimeScaler
{
    private const float BaseFixedTimeStepTime = 1 / 60f;

    public static void SetTimeScale(float timeScale)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.General, "TimeScaler: SetTimeScale to {0}", timeScale);
        (Clock.Scale, Clock.FixedStep) = (timeScale, BaseFixedTimeStepTime * timeScale);
    }
}
