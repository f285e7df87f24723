namespace KalnCore;

/// <summary>
/// A binary heap. Paths, and with them battles, depend on which of several equal entries comes first, and that
/// follows from the heap's shape: x, y, z of one priority come out as x, z, y. The steps must stay as they are.
/// </summary>
public class PriorityQueue<T>(bool lowerValueMeansHigherPriority)
{
    readonly List<PriorityItem> data = [];
    readonly bool _lowerValueMeansHigherPriority = lowerValueMeansHigherPriority;

    public int Count => data.Count;

    public virtual void Enqueue(T item, long priority)
    {
        data.Add(new(item, priority, _lowerValueMeansHigherPriority));
        SiftUp(data.Count - 1);
    }

    public virtual T Dequeue()
    {
        T first = data[0].Item;
        int last = data.Count - 1;
        data[0] = data[last];
        data.RemoveAt(last);
        SiftDown(0);
        return first;
    }

    public T Peek() => data[0].Item;

    public void Clear() => data.Clear();

    /// <returns>Nothing when no entry has the priority.</returns>
    public List<T>? GetElementsWithPriority(long priority)
    {
        List<T>? elements = null;
        foreach (PriorityItem entry in data)
        {
            if (entry.Priority == priority) (elements ??= []).Add(entry.Item);
        }
        return elements;
    }

    /// <returns>All items in the order of storage, or nothing when there are none.</returns>
    public List<T>? GetAllElements()
    {
        if (data.Count == 0) return null;
        List<T> elements = new(data.Count);
        foreach (PriorityItem entry in data) elements.Add(entry.Item);
        return elements;
    }

    /// <summary>Takes out the first entry, in the order of storage, that holds the element.</summary>
    public void Remove(T element)
    {
        int index = data.FindIndex(entry => EqualityComparer<T>.Default.Equals(entry.Item, element));
        if (index < 0)
        {
            QMLogger.LogError("Priority Queue Removal Error, tried to remove an element that is not present");
            return;
        }
        int last = data.Count - 1;
        data[index] = data[last];
        data.RemoveAt(last);
        if (index == last) return;
        if (index > 0 && data[index].CompareTo(data[(index - 1) / 2]) < 0) SiftUp(index);
        else SiftDown(index);
    }

    void SiftUp(int child)
    {
        while (child > 0)
        {
            int parent = (child - 1) / 2;
            if (data[child].CompareTo(data[parent]) >= 0) return;
            (data[child], data[parent]) = (data[parent], data[child]);
            child = parent;
        }
    }

    void SiftDown(int parent)
    {
        while (true)
        {
            int child = 2 * parent + 1;
            if (child >= data.Count) return;
            if (child + 1 < data.Count && data[child + 1].CompareTo(data[child]) < 0) child++;
            if (data[parent].CompareTo(data[child]) <= 0) return;
            (data[parent], data[child]) = (data[child], data[parent]);
            parent = child;
        }
    }

    readonly record struct PriorityItem(T Item, long Priority, bool LowerValueMeansHigherPriority) : IComparable<PriorityItem>
    {
        /// <summary>Below 0 when this one is more urgent.</summary>
        public int CompareTo(PriorityItem other) =>
            LowerValueMeansHigherPriority ? Priority.CompareTo(other.Priority) : other.Priority.CompareTo(Priority);
    }
}
