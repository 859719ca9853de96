import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {Divider, frames} from './templateParts';
import {STATUS_COLORS, TaskFacts, taskTitle} from './TaskFacts';
import type {TemplateProps} from './templateProps';
import {WorkspaceLine} from './WorkspaceLine';

/** All tasks of an answer. They belong to the same board. */
export function TaskListPreviewTemplateView({
  template_type,
  taskListPreviewPayload,
  onListItemClick,
}: TemplateProps & {taskListPreviewPayload?: Fields}) {
  const [payload] = useState(taskListPreviewPayload);
  if (!payload) return null;
  return (
    <View style={frames.thick}>
      {objectsOf<Fields>(payload.elements)?.map((task, index) => (
        <View key={index}>
          {index > 0 && <Divider />}
          <View style={styles.task}>
            <WorkspaceLine breadCrumb={payload.breadCrumb} />
            {!!textOf(task.title) && <Text style={taskTitle}>{textOf(task.title)}</Text>}
            <TaskFacts
              task={task}
              statusColors={STATUS_COLORS}
              onAssignees={() =>
                onListItemClick?.(template_type, {list: task.assignee, action_type: 'show_assignee'})
              }
            />
          </View>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({task: {paddingHorizontal: 12, paddingVertical: 6}});
