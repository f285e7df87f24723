using KalnCore;

namespace KalnMeta;

/// <summary>A request that is only sent once at a time. Further calls before the answer get the same one.</summary>
internal sealed class SingleRequest<T>
{
    public Task<FetchResult<T>>? Pending { get; private set; }

    /// <param name="onError">Undoes the changes that were made for the request.</param>
    public Task<FetchResult<T>> Send<TAnswer>(Action<EventCallback<TAnswer>> send, Func<TAnswer?, T> onSuccess, Action? onError = null)
    {
        if (Pending != null) return Pending;
        TaskCompletionSource<FetchResult<T>> result = new();
        Pending = result.Task;
        send((answer, error) =>
        {
            Pending = null;
            T? data = default;
            try
            {
                if (error == null) data = onSuccess(answer);
            }
            catch (Exception exception)
            {
                // The callers have to get an answer in any case.
                QMLogger.LogError($"An answer cannot be read: {exception}");
                error = new() { errorCode = "", message = "The answer cannot be read", debugMessage = exception.Message };
            }
            if (error != null) onError?.Invoke();
            result.SetResult(new(data, error));
        });
        return result.Task;
    }

    public static Task<FetchResult<T>> Refuse(string message) => Task.FromResult(new FetchResult<T>(default, new() { errorCode = "", message = message }));
}
