namespace KalnMeta;

/// <summary>A request of which only one is on its way. Who asks meanwhile gets the same answer.</summary>
sealed class SingleRequest<T>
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
            if (error != null) onError?.Invoke();
            result.SetResult(error != null ? new(default, error) : new(onSuccess(answer)));
        });
        return result.Task;
    }

    public static Task<FetchResult<T>> Refuse(string message) => Task.FromResult(new FetchResult<T>(default, new() { errorCode = "", message = message }));
}
