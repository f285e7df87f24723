namespace KalnCore;

/// <summary>
/// A binary heap. The shape of the heap decides which of several entries with the same priority comes first: x, y, z come out as x, z, y. Paths and battles depend on this order, so the steps of the algorithm must not change.
/// </summary>
public class PriorityQueue<T>(bool lowerValueMeansHigherPriority)
{
    private readonly List<PriorityItem> _data = [];
    private readonly bool _lowerValueMeansHigherPriority = lowerValueMeansHigherPriority;

    public int Count => _data.Count;

    public virtual void Enqueue(T item, long priority)
    {
        _data.Add(new(item, priority, _lowerValueMeansHigherPriority));
        SiftUp(_data.Count - 1);
    }

    public virtual T Dequeue()
    {
        T first = _data[0].Item;
        int last = _data.Count - 1;
        _data[0] = _data[last];
        _data.RemoveAt(last);
        SiftDown(0);
        return first;
    }

    public T Peek() => _data[0].Item;

    public void Clear() => _data.Clear();

    /// <returns>The elements with the priority; null when there are none.</returns>
    public List<T>? GetElementsWithPriority(long priority)
    {
        List<T>? elements = null;
        foreach (PriorityItem entry in _data)
        {
            if (entry.Priority == priority) (elements ??= []).Add(entry.Item);
        }
        return elements;
    }

    /// <returns>All items in the order of storage; null when there are none.</returns>
    public List<T>? GetAllElements()
    {
        if (_data.Count == 0) return null;
        List<T> elements = new(_data.Count);
        foreach (PriorityItem entry in _data) elements.Add(entry.Item);
        return elements;
    }

    /// <summary>Takes out the first entry, in the order of storage, that holds the element.</summary>
    public void Remove(T element)
    {
        int index = _data.FindIndex(entry => EqualityComparer<T>.Default.Equals(entry.Item, element));
        if (index < 0)
        {
            QMLogger.LogError("Priority Queue Removal Error, tried to remove an element that is not present");
            return;
        }
        int last = _data.Count - 1;
        _data[index] = _data[last];
        _data.RemoveAt(last);
        if (index == last) return;
        if (index > 0 && _data[index].CompareTo(_data[(index - 1) / 2]) < 0) SiftUp(index);
        else SiftDown(index);
    }

    private void SiftUp(int child)
    {
        while (child > 0)
        {
            int parent = (child - 1) / 2;
            if (_data[child].CompareTo(_data[parent]) >= 0) return;
            (_data[child], _data[parent]) = (_data[parent], _data[child]);
            child = parent;
        }
    }

    private void SiftDown(int parent)
    {
        while (true)
        {
            int child = 2 * parent + 1;
            if (child >= _data.Count) return;
            if (child + 1 < _data.Count && _data[child + 1].CompareTo(_data[child]) < 0) child++;
            if (_data[parent].CompareTo(_data[child]) <= 0) return;
            (_data[parent], _data[child]) = (_data[child], _data[parent]);
            parent = child;
        }
    }

    private readonly record struct PriorityItem(T Item, long Priority, bool LowerValueMeansHigherPriority) : IComparable<PriorityItem>
    {
        /// <summary>Below 0 when this entry comes before the other one.</summary>
        public int CompareTo(PriorityItem other) =>
            LowerValueMeansHigherPriority ? Priority.CompareTo(other.Priority) : other.Priority.CompareTo(Priority);
    }
}
