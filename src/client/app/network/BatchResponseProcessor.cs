using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Handles the parts of a server's response that don't answer a single event.</summary>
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

    /// <param name="takesPlayer">Whether the player's state includes everything that was done here.</param>
    public void Process(EventBatchResponseDto answer, bool takesPlayer, Action onForceLogUpload)
    {
        // The packages come first, because the rules have to wait for them.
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
