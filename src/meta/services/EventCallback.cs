namespace KalnMeta;

/// <summary>Why the server, or the way to it, refused a request.</summary>
public class Error
{
    public string? errorCode;
    public string? message;
    public string? debugMessage;

    public string? GetErrorMessage() => string.IsNullOrEmpty(message) ? errorCode : message;
    public override string ToString() => $"Error(errorCode: {errorCode}, message: {message}, debugMessage: {debugMessage})";
}

/// <summary>Called on the main thread; without an error it worked.</summary>
public delegate void EventCallback(Error? error);

/// <summary>Called on the main thread with either the answer or the error.</summary>
public delegate void EventCallback<in T>(T? gameEventResponseDto, Error? error);

/// <summary>What came of fetching something.</summary>
public readonly record struct FetchResult<T>(T? Data, Error? Error = null)
{
    public bool HasError() => Error != null;
}

/// <summary>What came of claiming rewards that the server hands out later.</summary>
public interface IDelayedRewardsResponseResult;

public sealed class SuccessfulDelayedRewardsResponseResult(DelayedRewards delayedRewards) : IDelayedRewardsResponseResult
{
    public readonly DelayedRewards DelayedRewards = delayedRewards;
}

public sealed class ErrorDelayedRewardsResponseResult : IDelayedRewardsResponseResult;
