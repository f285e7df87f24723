using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Hands out what a server says besides the answers to single events.</summary>
public sealed class BatchResponseProcessor(GameStateSynchronizer gameStateSynchronizer, INewsfeedManifests? newsfeedManager = null)
{
    private const string LogRequest = "CLIENT_LOG_REQUEST";

    public bool TryRead(string text, out EventBatchResponseDto? answer)
    {
        answer = null;
        try
        {
            answer = ServerJson.Read<EventBatchResponseDto>(text);
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            QMLogger.LogWarning($"DeserializeBatchResponse: {e.Message}", CommonLogCategory.Network);
        }
        return answer is not null;
    }

    /// <param name="takesPlayer">Whether the player's state has all that was done here.</param>
    public void Process(EventBatchResponseDto answer, bool takesPlayer, Action onForceLogUpload)
    {
        // Rules wait for the packages that come with them.
        if (answer.state?.assetManifestUpgrade?.ToString() is { } upgrade) gameStateSynchronizer.ApplyAssetManifestUpgrade(upgrade);
        if (answer.state?.gameConfig is { } config) gameStateSynchronizer.ApplyGameConfigState(config);
        if (answer.state?.globalGameConfigState is { } global) gameStateSynchronizer.ApplyGlobalGameConfigState(global);
        if (answer.events?.Exists(it => it?.eventType == LogRequest) == true) onForceLogUpload();
        if (takesPlayer && answer.player is not null) gameStateSynchronizer.SetProgression(answer.player);
        foreach (var (type, hash) in answer.state?.newsfeed?.GetFeeds() ?? []) newsfeedManager?.UpdateManifestHash(type, hash);
        gameStateSynchronizer.OnAnyServerGameResponse();
    }
}

public interface INewsfeedManifests
{
    void UpdateManifestHash(NewsfeedType type, string hash);
}
