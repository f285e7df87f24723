using System.Reflection;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <param name="Type">The name of the event on the server.</param>
/// <param name="HasBody">Whether there is always a body, even without data, because the server reads one.</param>
public sealed record EventKind(string Type, GameEventSettings Settings = GameEventSettings.None, bool HasBody = false);

/// <summary>The receiver of the events.</summary>
public interface IEventSink
{
    /// <param name="done">Called with the answer or an error; null if no code is waiting.</param>
    void Send(string type, JObject? data, GameEventSettings settings, Action<JToken?, Error?>? done);

    /// <summary>Returns the result of an operation that sends nothing.</summary>
    object? Answer(string operation);
}

/// <summary>
/// The services for events of the game and the player. Each call becomes an event with its parameters as data, by their names. <see cref="Kinds"/> defines the type, and <see cref="_bodies"/> all data that has another form than the parameters.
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
        // These keys are settings of the event, so they are removed from the data.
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
