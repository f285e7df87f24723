using System.Text;

namespace KalnBattle;

public interface IStreamCache
{
    void AddListener(IStreamCacheListener listener);
}

public interface IStreamCacheListener
{
    /// <param name="group">The text of a finished outermost group, or of a step outside any group.</param>
    void OnStreamCacheRootGroupFinished(string group);

    /// <summary>Called for each line if <see cref="WantsLines"/> is true.</summary>
    void OnStreamCacheLineAdded(string line);

    /// <summary>Whether the listener needs single lines, for which most of the text has to be copied.</summary>
    bool WantsLines => true;
}

/// <summary>Writes the output stream as text. Devices compare this text and recordings contain it, so neither its form nor the names in it may change.</summary>
public class StreamCache : IStreamCache, IStreamListener
{
    private const int SpacesPerLevel = 4;

    private int _groupIndex;
    private bool _wantsLines;
    private readonly StringBuilder _cache = new();
    private readonly List<IStreamCacheListener> _listeners = [];
    private readonly List<KeyValuePair<TagKey, int>> _sortedTags = [];

    public void AddListener(IStreamCacheListener listener)
    {
        _listeners.Add(listener);
        _wantsLines |= listener.WantsLines;
    }

    public void Clear()
    {
        _cache.Clear();
        _groupIndex = 0;
    }

    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget)
    {
        // The text is not written without listeners, because that takes a large part of a battle's time.
        if (_listeners.Count > 0)
        {
            int start = Indent(_groupIndex);
            _cache.Append("Group=").Append(NameOf(groupType)).Append(" Entity=");
            AppendId(entityId);
            _cache.Append(" Source=").Append(sourceId).Append(" InitialTarget=");
            if (initialTarget is { } target) AppendId(target);
            FinishLine(start);
        }
        _groupIndex++;
    }

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
    {
        if (_listeners.Count > 0)
        {
            int start = Indent(_groupIndex);
            _cache.Append("Action=").Append(NameOf(actionType)).Append(" Entity=");
            AppendId(entityId);
            FinishLine(start);
            Sort(tags);
            foreach (var (key, value) in _sortedTags)
            {
                start = Indent(_groupIndex + 1);
                _cache.Append("Tag=").Append(NameOf(key)).Append(':').Append(value);
                FinishLine(start);
            }
        }
        CheckRootFinished();
    }

    public void FinishGroup()
    {
        if (_groupIndex == 0) throw new InvalidOperationException("No group of the output stream is open");
        _groupIndex--;
        if (_listeners.Count > 0)
        {
            int start = Indent(_groupIndex);
            _cache.Append("Finish_Group");
            FinishLine(start);
        }
        CheckRootFinished();
    }

    private int Indent(int level)
    {
        int start = _cache.Length;
        _cache.Append(' ', level * SpacesPerLevel);
        return start;
    }

    /// <summary>The name of the value, without creating a new text.</summary>
    private static string NameOf<T>(T value) where T : struct, Enum => Enum.GetName(value) ?? value.ToString();

    private void AppendId(EntityId id)
    {
        if (id == EntityId.NO_ENTITY) _cache.Append(nameof(EntityId.NO_ENTITY));
        else _cache.Append((int)id);
    }

    private void FinishLine(int start)
    {
        _cache.Append('\n');
        if (!_wantsLines) return;
        string line = _cache.ToString(start, _cache.Length - start);
        foreach (var listener in _listeners)
        {
            if (listener.WantsLines) listener.OnStreamCacheLineAdded(line);
        }
    }

    private void CheckRootFinished()
    {
        if (_groupIndex != 0) return;
        if (_listeners.Count > 0)
        {
            string group = _cache.ToString();
            foreach (var listener in _listeners) listener.OnStreamCacheRootGroupFinished(group);
        }
        Clear();
    }

    /// <summary>Sorts the tags by key. An insertion sort suits the few tags, which are almost sorted already.</summary>
    private void Sort(OrderedDictionary<TagKey, int> tags)
    {
        _sortedTags.Clear();
        foreach (var tag in tags)
        {
            int place = _sortedTags.Count;
            while (place > 0 && _sortedTags[place - 1].Key > tag.Key) place--;
            _sortedTags.Insert(place, tag);
        }
    }
}
