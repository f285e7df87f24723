using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Tells the server how far a new player has come. Steps begin with a number; each is told once, and none after a later one.</summary>
public interface IUserFunnelProgression
{
    void AddFunnelStep(string? stepId, CampaignType campaignType);

    /// <param name="currentMatchIndex">The battle that the step belongs to. Steps of battles that the player has already won are ignored.</param>
    void AddFunnelStep(string? stepId, int currentMatchIndex, CampaignType campaignType);
}

public class UserFunnelProgression(
    IUserFunnelData data, ITracking tracking, IGameEventService gameEventService, IUserProgressionSave progressionSave, ICampaignProgression campaignProgression,
    ITimeSource timeSource) : IUserFunnelProgression
{
    private const int IgnoreMatchValue = -1;

    private DateTime? _lastTrackingStepTime;

    public void AddFunnelStep(string? stepId, CampaignType campaignType) => AddFunnelStep(stepId, IgnoreMatchValue, campaignType);

    public void AddFunnelStep(string? stepId, int currentMatchIndex, CampaignType campaignType)
    {
        if (string.IsNullOrEmpty(stepId) || data.ContainsFunnelStep(stepId) || GetNumericStepId(stepId) is not { } stepNumber) return;
        int reached = campaignProgression.GetLastLocationIndexReached();
        if (currentMatchIndex == IgnoreMatchValue) currentMatchIndex = reached;
        if (currentMatchIndex < reached || data.GetAlreadySentSteps().Any(sent => GetNumericStepId(sent) > stepNumber)) return;

        gameEventService.RegisterFunnelStep(stepId);
        DateTime now = timeSource.CurrentClientTimeUtc();
        tracking.NewUserFunnel(
            stepId, stepNumber, (now - (_lastTrackingStepTime ?? now)).ToTime(), currentMatchIndex, data.IsEmpty(), isBattleEnd: false, campaignType);
        data.AddFunnelStep(stepId);
        _lastTrackingStepTime = now;
        progressionSave.Save(UserProgressionSaveType.All);
    }

    /// <returns>None for a step without a number, which cannot be put in order.</returns>
    public static int? GetNumericStepId(string stepId) =>
        int.TryParse(stepId.Split('_')[0], NumberStyles.None, CultureInfo.InvariantCulture, out int number) ? number : null;
}
