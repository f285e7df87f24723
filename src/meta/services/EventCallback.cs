namespace KalnMeta;

/// <summary>The reason why a request failed.</summary>
public class Error
{
    public string? errorCode;
    public string? message;
    public string? debugMessage;

    public string? GetErrorMessage() => string.IsNullOrEmpty(message) ? errorCode : message;
    public override string ToString() => $"Error(errorCode: {errorCode}, message: {message}, debugMessage: {debugMessage})";
}

/// <summary>Called on the main thread. Without an error the request has worked.</summary>
public delegate void EventCallback(Error? error);

/// <summary>Called on the main thread with either the answer or the error.</summary>
public delegate void EventCallback<in T>(T? gameEventResponseDto, Error? error);

/// <summary>The result of a download.</summary>
public readonly record struct FetchResult<T>(T? Data, Error? Error = null)
{
    public bool HasError() => Error != null;
}

/// <summary>The result of claiming rewards that the server sends later.</summary>
public interface IDelayedRewardsResponseResult;

public sealed class SuccessfulDelayedRewardsResponseResult(DelayedRewards delayedRewards) : IDelayedRewardsResponseResult
{
    public readonly DelayedRewards DelayedRewards = delayedRewards;
}

public sealed class ErrorDelayedRewardsResponseResult : IDelayedRewardsResponseResult;
