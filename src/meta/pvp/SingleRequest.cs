using KalnCore;

namespace KalnMeta;

/// <summary>A request of which only one is on its way. Who asks meanwhile gets the same answer.</summary>
internal sealed class SingleRequest<T>
{
    public Task<FetchResult<T>>? Pending { get; private set; }

    /// <param name="onError">Undoes what was done for the request.</param>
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
                // Whoever waits must not wait for ever.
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
