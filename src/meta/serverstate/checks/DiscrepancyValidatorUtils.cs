using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Compares the client's values with the server's, just before the server's state replaces them. Each difference is logged as a warning. All checks return whether there was a difference.
/// </summary>
public static class DiscrepancyValidatorUtils
{
    /// <summary>How many of two compared values are null.</summary>
    public readonly record struct NumNulls(int numNulls)
    {
        /// <summary>Whether a value is null, so that there is nothing to compare.</summary>
        public bool ShouldReturn() => numNulls > 0;
        public bool GetReturnResult() => numNulls == 1;
    }

    private static IKalnLogger? _logger;

    public static void InitLogger(IKalnLogger? logger) => _logger = logger;

    // The message is passed as an argument, not as the format, since it may contain braces.
    public static void LogWarning(string msg) => _logger?.LogWarning("{0}", msg);

    public static NumNulls NumberOfNulls(object? clientObject, object? serverObject, string logHint)
    {
        NumNulls nulls = new((clientObject == null ? 1 : 0) + (serverObject == null ? 1 : 0));
        if (nulls.numNulls == 1) LogWarning($"Not/Null mismatch for: {logHint}. Client object null: {clientObject == null}");
        return nulls;
    }

    public static bool Validate<T>(T client, T server, string logHint) =>
        !EqualityComparer<T>.Default.Equals(server, client) && Report($"{logHint} out of sync, server \"{server}\" client \"{client}\"");

    /// <summary>Elements that are null on the client are not compared.</summary>
    public static bool ValidateList<T>(List<T>? clientList, List<T>? serverList, string logHint)
    {
        if (AreEmpty(clientList, serverList)) return false;
        bool areEqual = clientList?.Count == serverList?.Count && clientList!.Zip(serverList!).All(pair => pair.First == null || pair.First.Equals(pair.Second));
        return !areEqual && ReportCollections(clientList, serverList, logHint);
    }

    /// <param name="isDifferent">Called with the server's element, the client's element and logHint.</param>
    public static bool ValidateList<C, S>(List<C>? clientList, List<S>? serverList, string logHint, Func<S, C, string, bool> isDifferent)
    {
        if (AreEmpty(clientList, serverList)) return false;
        if (clientList == null || serverList == null) return ReportCollections(clientList, serverList, logHint);
        if (clientList.Count != serverList.Count) return Report($"{logHint} out of sync, client count:{clientList.Count} server count: {serverList.Count}");
        bool found = false;
        for (int i = 0; i < clientList.Count; i++)
        {
            (C client, S server) = (clientList[i], serverList[i]);
            NumNulls nulls = NumberOfNulls(client, server, $"{logHint}[{i}]");
            if (nulls.ShouldReturn() ? !nulls.GetReturnResult() : !isDifferent(server, client, logHint)) continue;
            found = Report($"{logHint} out of sync for '[{i}]', client: {client}, server {server}");
        }
        return found;
    }

    public static bool ValidateDictionary(string logHint, Dictionary<string, int>? clientDict, Dictionary<string, int>? serverDict) =>
        ValidateDictionary(logHint, clientDict, serverDict, (server, client) => server != client);

    /// <param name="isDifferent">Called with the server's value first.</param>
    public static bool ValidateDictionary<K, C, S>(string logHint, Dictionary<K, C>? clientDict, Dictionary<K, S>? serverDict, Func<S, C, bool> isDifferent)
        where K : notnull
    {
        if (AreEmpty(clientDict, serverDict)) return false;
        if (clientDict == null || serverDict == null) return ReportCollections(clientDict, serverDict, logHint);
        bool found = false;
        foreach (var (key, client) in clientDict)
        {
            if (!serverDict.TryGetValue(key, out S? server)) found = Report($"{logHint} out of sync for '{key}', client: {client}, server: missing");
            else if (NumberOfNulls(client, server, logHint) is { numNulls: > 0 } nulls) found |= nulls.GetReturnResult();
            else if (isDifferent(server, client)) found = Report($"{logHint} out of sync for '{key}', client: {client}, server {server}");
        }
        foreach (var (key, server) in serverDict)
        {
            if (!clientDict.ContainsKey(key)) found = Report($"{logHint} out of sync for '{key}', client: missing, server: {server}");
        }
        return found;
    }

    /// <summary>Pairs the server's items with the client's by their ids. Items without an id are left out.</summary>
    /// <param name="isServerItemMissed">Called for each item that only the server has; returns whether that is a difference.</param>
    /// <param name="isLocalItemMissed">Called for each item that only the client has; returns whether that is a difference.</param>
    /// <param name="isDifferent">Called for each pair, with the server's item first.</param>
    public static bool CheckPairs<TID, TS, TL>(
        IEnumerable<TS>? serverItems, IEnumerable<TL>? localItems, Func<TS, TID?> getIdFromServer, Func<TL, TID?> getIdFromLocal, Func<TS, bool> isServerItemMissed,
        Func<TL, bool> isLocalItemMissed, Func<TS, TL, bool> isDifferent)
    {
        Dictionary<object, TL> local = [];
        List<object> localIds = [];
        foreach (TL item in localItems ?? [])
        {
            if (getIdFromLocal(item) is { } id && local.TryAdd(id, item)) localIds.Add(id);
        }
        bool found = false;
        foreach (TS item in serverItems ?? [])
        {
            if (getIdFromServer(item) is { } id) found |= local.Remove(id, out TL? partner) ? isDifferent(item, partner) : isServerItemMissed(item);
        }
        // The items left in local have no partner on the server.
        foreach (object id in localIds)
        {
            if (local.TryGetValue(id, out TL? item)) found |= isLocalItemMissed(item);
        }
        return found;
    }

    /// <summary>True when the client has no items yet, so that there is nothing to compare.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "Whatever the server has, there is nothing to compare it with.")]
    public static bool SkipCheck<TS, TL>(ICollection<TS>? serverItems, ICollection<TL>? localItems) => localItems is not { Count: > 0 };

    internal static bool Report(string msg)
    {
        LogWarning(msg);
        return true;
    }

    private static bool AreEmpty<C, S>(ICollection<C>? client, ICollection<S>? server) => client is not { Count: > 0 } && server is not { Count: > 0 };

    private static bool ReportCollections<C, S>(ICollection<C>? client, ICollection<S>? server, string logHint) =>
        Report($"{logHint} out of sync, client {client.ToStringNullSafe()} server {server.ToStringNullSafe()}");
}
