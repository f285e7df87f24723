using System.Reflection;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <param name="Type">What a server knows the event by.</param>
/// <param name="HasBody">Also when there is nothing in it: the server reads one.</param>
public sealed record EventKind(string Type, GameEventSettings Settings = GameEventSettings.None, bool HasBody = false);

/// <summary>Where the events go.</summary>
public interface IEventSink
{
    /// <param name="done">With the answer's record, or the reason why there is none. Absent when nobody waits.</param>
    void Send(string type, JObject? data, GameEventSettings settings, Action<JToken?, Error?>? done);

    /// <summary>Answers an operation that sends nothing.</summary>
    object? Answer(string operation);
}

/// <summary>
/// The services of game and player events: makes an event of each call. Its parameters are the body, by their names; <see cref="Kinds"/> has its type, and
/// <see cref="_bodies"/> what is sent in another form than it is passed.
/// </summary>
public partial class GameEvents : DispatchProxy
{
    private static readonly MethodInfo _bind = typeof(GameEvents).GetMethod(nameof(Bind), BindingFlags.NonPublic | BindingFlags.Static)!;

    private IEventSink _sink = null!;

    public static T Create<T>(IEventSink sink) where T : class
    {
        var service = Create<T, GameEvents>();
        ((GameEvents)(object)service)._sink = sink;
        return service;
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        if (!Kinds.TryGetValue(method!.Name, out var kind)) return _sink.Answer(method.Name);
        JObject data = [];
        Action<JToken?, Error?>? done = null;
        var settings = kind.Settings;
        if (method.Name.StartsWith("Cheat", StringComparison.Ordinal) || method.Name.StartsWith("Debug", StringComparison.Ordinal)) settings |= GameEventSettings.isCheat;
        foreach (var parameter in method.GetParameters())
        {
            switch (arguments![parameter.Position])
            {
                case null: break;
                case EventCallback callback: done = (_, error) => callback(error); break;
                case Delegate callback: done = (Action<JToken?, Error?>)_bind.MakeGenericMethod(parameter.ParameterType.GetGenericArguments()).Invoke(null, [callback])!; break;
                case var value when _shared.TryGetValue(parameter.ParameterType, out var write): write(data, value); break;
                case var value: data[parameter.Name!] = ServerJson.ToToken(value); break;
            }
        }
        // The body has no such key where the event itself says so.
        settings |= TakeOver("canAge", GameEventSettings.canAge);
        settings |= TakeOver("isOnlineOnly", GameEventSettings.isOnlineOnly) | TakeOver("requiresOnline", GameEventSettings.isOnlineOnly);
        if (_cheatInSettings.Contains(method.Name)) settings |= TakeOver("isCheat", GameEventSettings.isCheat);
        if (_bodies.TryGetValue(method.Name, out var change)) change(data, arguments!);
        _sink.Send(kind.Type, data.HasValues || kind.HasBody ? data : null, settings, done);
        return null;

        GameEventSettings TakeOver(string key, GameEventSettings setting)
        {
            if (data[key] is not { Type: JTokenType.Boolean } value) return GameEventSettings.None;
            data.Remove(key);
            return (bool)value ? setting : GameEventSettings.None;
        }
    }

    private static Action<JToken?, Error?> Bind<T>(EventCallback<T> callback) => (data, error) =>
    {
        T? answer = default;
        if (error is null)
        {
            try
            {
                answer = (data ?? new JObject()).ToObject<T>(ServerJson.Serializer);
            }
            catch (Exception e) when (ServerJson.IsUnreadable(e))
            {
                error = TransportErrors.New(TransportErrors.InvalidResponse, e.Message);
            }
        }
        callback(answer, error);
    };
}
